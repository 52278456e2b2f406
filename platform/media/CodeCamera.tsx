import { CameraView } from 'expo-camera';
import { StyleSheet } from 'react-native';
import type { CodeCameraProps } from './CodeCamera.types';

/** The back camera over the whole place, looking for QR codes. */
export function CodeCamera({ isActive, onCode, onUnavailable }: CodeCameraProps) {
  return (
    <CameraView
      facing="back"
      active={isActive}
      barcodeScannerSettings={{ barcodeTypes: ['qr'] }}
      onBarcodeScanned={isActive ? ({ data }) => data && onCode(data) : undefined}
      onMountError={onUnavailable}
      style={StyleSheet.absoluteFill}
    />
  );
}
