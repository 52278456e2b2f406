package app.vorna.appconfig

import android.content.Context
import android.media.AudioManager
import android.media.Ringtone
import android.media.RingtoneManager
import android.os.Build
import android.os.Handler
import android.os.Looper
import android.os.VibrationEffect
import android.os.Vibrator

/** The ring of a call that is shown by the app itself. Used on the main thread. */
class CallRing(private val context: Context) {
  private val clock = Handler(Looper.getMainLooper())
  private val vibrator = context.getSystemService(Vibrator::class.java)
  private var callId: String? = null
  private var tone: Ringtone? = null

  fun start(callId: String) {
    // The system already rings for the call's notification.
    if (this.callId == callId || CallNotification.isShown(context, callId)) return
    stop(null)
    this.callId = callId
    clock.postDelayed({ stop(callId) }, CallNotification.RINGS_MS)
    val address = RingtoneManager.getActualDefaultRingtoneUri(context, RingtoneManager.TYPE_RINGTONE)
    // Null when the user has chosen no ringtone.
    tone = address?.let { RingtoneManager.getRingtone(context, it) }?.apply {
      audioAttributes = CallNotification.RING_AUDIO
      if (Build.VERSION.SDK_INT >= Build.VERSION_CODES.P) isLooping = true
      play()
    }
    val mode = context.getSystemService(AudioManager::class.java)?.ringerMode
    if (mode == AudioManager.RINGER_MODE_SILENT) return
    val pattern = VibrationEffect.createWaveform(CallNotification.VIBRATION, 0)
    vibrator?.vibrate(pattern, CallNotification.RING_AUDIO)
  }

  /** Stops the ring of this call; without an id, of any call. */
  fun stop(callId: String?) {
    if (this.callId == null || (callId != null && callId != this.callId)) return
    this.callId = null
    clock.removeCallbacksAndMessages(null)
    tone?.stop()
    tone = null
    vibrator?.cancel()
  }
}
