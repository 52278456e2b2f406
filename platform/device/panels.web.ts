export { closeOnBack } from './layerStack';
