package app.vorna.appconfig

import android.app.AppOpsManager
import android.app.KeyguardManager
import android.app.Notification
import android.app.NotificationChannel
import android.app.NotificationManager
import android.app.PendingIntent
import android.content.Context
import android.graphics.drawable.Icon
import android.media.AudioAttributes
import android.media.RingtoneManager
import android.os.Build
import android.os.Process
import android.provider.Settings

/**
 * The notification of an incoming call. The system rings for it, so that it rings also where it
 * refuses an app in the background a service of its own, and after the app was closed.
 */
object CallNotification {
  const val RINGS_MS = 60_000L
  val VIBRATION = longArrayOf(0, 1000, 1000)
  val RING_AUDIO: AudioAttributes =
    AudioAttributes.Builder()
      .setUsage(AudioAttributes.USAGE_NOTIFICATION_RINGTONE)
      .setContentType(AudioAttributes.CONTENT_TYPE_SONIFICATION)
      .build()

  private const val CHANNEL = "calls"
  private const val ID = 1
  private const val ANDROID_14 = 34

  /** The last call that has opened the app: if the user leaves the app while it rings, it doesn't open again. */
  private var lastShown = ""

  private fun manager(context: Context) =
    context.getSystemService(NotificationManager::class.java)

  fun show(context: Context, call: IncomingCall, isInFront: Boolean): Map<String, Any> {
    val manager = manager(context) ?: return outcome(context, "error")
    createChannel(context, manager)
    val importance = manager.getNotificationChannel(CHANNEL)?.importance
    val obstacle = when {
      !manager.areNotificationsEnabled() -> "notifications-disabled"
      importance == NotificationManager.IMPORTANCE_NONE -> "channel-blocked"
      Build.VERSION.SDK_INT >= Build.VERSION_CODES.Q && manager.areNotificationsPaused() -> "paused"
      else -> null
    }
    val isNew = call.callId != lastShown
    lastShown = call.callId
    if (obstacle == null) manager.notify(call.callId, ID, build(context, call))
    val isLocked = context.getSystemService(KeyguardManager::class.java)?.isKeyguardLocked == true
    if (isNew && !isInFront && !isLocked && Settings.canDrawOverlays(context)) openApp(context)
    return outcome(context, obstacle ?: "ok")
  }

  fun isShown(context: Context, callId: String): Boolean =
    shown(context).any { it == callId }

  /** Removes the notification of this call; without an id, those of all calls. */
  fun cancel(context: Context, callId: String?) {
    val ended = if (callId == null) shown(context) else listOf(callId)
    for (one in ended) manager(context)?.cancel(one, ID)
    IncomingCallActivity.close(callId)
  }

  private fun shown(context: Context): List<String> =
    manager(context)?.activeNotifications.orEmpty().filter { it.id == ID }.mapNotNull { it.tag }

  private fun outcome(context: Context, reason: String): Map<String, Any> = mapOf(
    "posted" to (reason == "ok"),
    "fullScreen" to (reason == "ok" && mayFillScreen(context)),
    "canLaunch" to Settings.canDrawOverlays(context),
    "reason" to reason,
  )

  /** Whether calls may fill the locked screen: since Android 14, users can forbid it. */
  private fun mayFillScreen(context: Context): Boolean {
    if (Build.VERSION.SDK_INT < ANDROID_14) return true
    val mode = context.getSystemService(AppOpsManager::class.java)?.unsafeCheckOpNoThrow(
      "android:use_full_screen_intent", Process.myUid(), context.packageName,
    )
    return mode == AppOpsManager.MODE_ALLOWED || mode == AppOpsManager.MODE_DEFAULT
  }

  private fun createChannel(context: Context, manager: NotificationManager) {
    val name = context.getString(R.string.vorna_calls)
    val channel = NotificationChannel(CHANNEL, name, NotificationManager.IMPORTANCE_HIGH)
    channel.setSound(RingtoneManager.getDefaultUri(RingtoneManager.TYPE_RINGTONE), RING_AUDIO)
    channel.enableVibration(true)
    channel.vibrationPattern = VIBRATION
    channel.lockscreenVisibility = Notification.VISIBILITY_PUBLIC
    manager.createNotificationChannel(channel)
  }

  private fun build(context: Context, call: IncomingCall): Notification {
    val flags = PendingIntent.FLAG_UPDATE_CURRENT or PendingIntent.FLAG_IMMUTABLE
    fun page(target: Class<*>, action: String) =
      PendingIntent.getActivity(context, 0, call.intent(context, target, action), flags)
    fun button(text: Int, pressed: PendingIntent): Notification.Action {
      val icon = Icon.createWithResource(context, android.R.drawable.stat_sys_phone_call)
      return Notification.Action.Builder(icon, context.getString(text), pressed).build()
    }
    val decline = call.intent(context, CallDeclinedReceiver::class.java, CallChoice.DECLINE)
    val kind = context.getString(
      if (call.isVideo) R.string.vorna_video_call else R.string.vorna_voice_call,
    )
    val notification = Notification.Builder(context, CHANNEL)
      .setSmallIcon(android.R.drawable.stat_sys_phone_call)
      .setContentTitle(call.callerName.ifEmpty { kind })
      .setContentText(if (call.callerName.isEmpty()) null else kind)
      .setCategory(Notification.CATEGORY_CALL)
      .setOngoing(true)
      .setTimeoutAfter(RINGS_MS)
      .setContentIntent(page(CallChoiceActivity::class.java, CallChoice.OPEN))
      .setFullScreenIntent(page(IncomingCallActivity::class.java, CallChoice.OPEN), true)
      .addAction(
        button(R.string.vorna_decline, PendingIntent.getBroadcast(context, 0, decline, flags)),
      )
      .addAction(
        button(R.string.vorna_accept, page(CallChoiceActivity::class.java, CallChoice.ACCEPT)),
      )
      .build()
    // Rings until somebody answers.
    notification.flags = notification.flags or Notification.FLAG_INSISTENT
    return notification
  }
}
