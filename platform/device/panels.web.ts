export { closeOnBack } from './layerStack.web';
