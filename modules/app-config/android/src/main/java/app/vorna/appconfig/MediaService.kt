package app.vorna.appconfig

import android.Manifest
import android.app.Notification
import android.app.NotificationChannel
import android.app.NotificationManager
import android.app.PendingIntent
import android.app.Service
import android.content.Context
import android.content.Intent
import android.content.pm.PackageManager
import android.content.pm.ServiceInfo
import android.os.Build
import android.os.IBinder

/** The foreground service that keeps camera, microphone and sound running while another app is in front. */
class MediaService : Service() {
  /** The service types that the system has granted: sound alone, or camera and microphone too. */
  private var granted = 0

  override fun onBind(intent: Intent?): IBinder? = null

  override fun onStartCommand(intent: Intent?, flags: Int, startId: Int): Int {
    val failure = runCatching { show(intent) }.exceptionOrNull()
    // If the system refuses a change, the running service goes on unchanged.
    if (failure == null) isRunning = true
    val told = waiting.toList()
    waiting.clear()
    for (tell in told) tell(failure)
    if (!isWanted || !isRunning) stopSelf()
    return START_NOT_STICKY
  }

  override fun onDestroy() {
    isRunning = false
    super.onDestroy()
  }

  private fun show(intent: Intent?) {
    val name = getString(R.string.vorna_media)
    val channel = NotificationChannel(CHANNEL, name, NotificationManager.IMPORTANCE_LOW)
    val manager = getSystemService(NotificationManager::class.java)
    manager?.createNotificationChannel(channel)
    val open = appIntent(this)?.let {
      PendingIntent.getActivity(this, 0, it, PendingIntent.FLAG_IMMUTABLE)
    }
    val notification = Notification.Builder(this, CHANNEL)
      .setSmallIcon(R.drawable.vorna_mark)
      .setContentTitle(intent?.getStringExtra("title"))
      .setContentText(intent?.getStringExtra("message"))
      .setContentIntent(open)
      .setOngoing(true)
      .build()
    if (Build.VERSION.SDK_INT < Build.VERSION_CODES.Q) return startForeground(ID, notification)
    val wanted = types(isPublisher = intent?.getStringExtra("mode") != "viewer")
    // Asked again while another app is in front, the system would take camera and microphone away.
    if (isRunning && (wanted or granted) == granted) {
      manager?.notify(ID, notification)
      return
    }
    granted = try {
      startForeground(ID, notification, wanted)
      wanted
    } catch (refusal: SecurityException) {
      if (isRunning) throw refusal
      // The user has left the app meanwhile: services that start in the background get no camera or microphone.
      startForeground(ID, notification, ServiceInfo.FOREGROUND_SERVICE_TYPE_MEDIA_PLAYBACK)
      ServiceInfo.FOREGROUND_SERVICE_TYPE_MEDIA_PLAYBACK
    }
  }

  /** The service types to ask for: the system refuses a service that asks for more than the user has allowed. */
  private fun types(isPublisher: Boolean): Int {
    var types = ServiceInfo.FOREGROUND_SERVICE_TYPE_MEDIA_PLAYBACK
    if (!isPublisher || Build.VERSION.SDK_INT < ANDROID_11) return types
    fun isAllowed(permission: String) =
      checkSelfPermission(permission) == PackageManager.PERMISSION_GRANTED
    if (isAllowed(Manifest.permission.CAMERA)) types = types or CAMERA
    if (isAllowed(Manifest.permission.RECORD_AUDIO)) types = types or MICROPHONE
    return types
  }

  /** Used on the main thread, as the service itself. */
  companion object {
    private const val CHANNEL = "media"
    private const val ID = 2
    private const val ANDROID_11 = 30
    // ServiceInfo names them since Android 11.
    private const val CAMERA = 64
    private const val MICROPHONE = 128

    private var isWanted = false
    private var isRunning = false
    private val waiting = mutableListOf<(Throwable?) -> Unit>()

    fun start(
      context: Context,
      title: String,
      message: String,
      mode: String,
      done: (Throwable?) -> Unit,
    ) {
      val intent = Intent(context, MediaService::class.java)
        .putExtra("title", title)
        .putExtra("message", message)
        .putExtra("mode", mode)
      // In the background, the system starts no foreground service, but passes changes to a running one.
      if (isRunning) context.startService(intent) else context.startForegroundService(intent)
      isWanted = true
      waiting.add(done)
    }

    fun stop(context: Context) {
      isWanted = false
      // Stopped before it has called `startForeground`, a service would end the app; so it stops itself after that.
      val isStarting = waiting.isNotEmpty()
      if (!isRunning || isStarting) return
      isRunning = false
      context.stopService(Intent(context, MediaService::class.java))
    }
  }
}
