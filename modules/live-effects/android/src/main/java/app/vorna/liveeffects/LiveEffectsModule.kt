package app.vorna.liveeffects

import com.livekit.reactnative.LiveKitReactNative
import com.oney.WebRTCModule.videoEffects.ProcessorProvider
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/** Effects for a host's picture and voice; `platform/liveRooms/effects.ts` has the same methods in TypeScript. */
class LiveEffectsModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("LiveEffects")
    OnCreate { ProcessorProvider.addProcessor("retouch") { CameraRetouch } }

    Function("setRetouch") { smooth: Float, white: Float, ruddy: Float ->
      CameraRetouch.retouch = Retouch(smooth, white, ruddy)
    }
    Function("setVoice") { pitch: Float, echoSeconds: Float, echoShare: Float, echoHighest: Float, earVolume: Float ->
      OwnVoice.change(Voice(pitch, echoSeconds, echoShare, echoHighest), earVolume)
      // Here, not in `OnCreate`: the controller exists only once the microphone has loaded WebRTC.
      LiveKitReactNative.audioProcessingController.capturePostProcessor = OwnVoice
    }
  }
}
