package app.vorna.appconfig

import android.app.Activity
import android.content.ActivityNotFoundException
import android.content.ClipData
import android.content.Context
import android.content.Intent
import android.net.Uri
import android.os.Build
import android.provider.Settings
import android.view.View
import androidx.core.content.FileProvider
import com.facebook.react.bridge.ReactContext
import expo.modules.kotlin.Promise
import expo.modules.kotlin.exception.CodedException
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.functions.Queues
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import java.io.File
import java.util.concurrent.Executors
import kotlinx.coroutines.CoroutineScope
import kotlinx.coroutines.asCoroutineDispatcher
import org.json.JSONObject

private const val CHOSEN = "callNotificationAction"

/** The phone's own side of the app; `platform/config/nativeMethods.ts` has the same methods in TypeScript. */
class AppConfigModule : Module() {
  private val context: Context
    get() = appContext.reactContext ?: throw Exceptions.ReactContextLost()
  private val activity: Activity?
    get() = appContext.currentActivity

  private val ring by lazy { CallRing(context.applicationContext) }
  private val timers by lazy { RunningTimers(context as ReactContext) }
  private val walletFlow = WalletFlowGuard()

  /** Runs long tasks one after another: a dozen large photos at once would not fit into memory. */
  private val oneByOne = CoroutineScope(Executors.newSingleThreadExecutor().asCoroutineDispatcher())

  override fun definition() = ModuleDefinition {
    Name("AppConfig")
    Events(CHOSEN)
    Constants { readRecord() }

    OnCreate {
      CallChoice.onChosen = { sendEvent(CHOSEN, emptyMap<String, Any>()) }
      appContext.reactContext?.let(::createMessageChannel)
    }
    OnDestroy { CallChoice.onChosen = null }
    OnNewIntent { intent -> if (walletFlow.isStray(intent)) activity?.moveTaskToBack(true) }

    Function("vornaAppRendered") {
      activity?.let { it.runOnUiThread(it::reportFullyDrawn) }
    }
    AsyncFunction("getNavigationBarBottomInset") {
      val bottom = activity?.window?.decorView?.rootWindowInsets?.stableInsetBottom ?: 0
      bottom / context.resources.displayMetrics.density.toDouble()
    }.runOnQueue(Queues.MAIN)
    AsyncFunction("shareImage") { path: String, title: String?, type: String ->
      shareImage(path, title, type)
    }.runOnQueue(Queues.MAIN)
    AsyncFunction("saveToDownloads") { uri: String, name: String ->
      saveToDownloads(context, Uri.parse(uri), name)
    }.runOnQueue(oneByOne)
    AsyncFunction("redrawPicture") { uri: String, longest: Int, quality: Double, isInverted: Boolean, centre: Double? ->
      redrawPicture(context, Uri.parse(uri), longest, quality, isInverted, centre)
    }.runOnQueue(oneByOne)
    AsyncFunction("pixelsOf") { uri: String -> pixelsOf(context, Uri.parse(uri)) }
      .runOnQueue(oneByOne)
    AsyncFunction("isWindowFocused") { activity?.hasWindowFocus() == true }.runOnQueue(Queues.MAIN)
    AsyncFunction("moveTaskToBackground") { activity?.moveTaskToBack(true) == true }
      .runOnQueue(Queues.MAIN)
    Function("setOkxWalletFlowGuard") { isActive: Boolean, state: String? ->
      walletFlow.set(isActive, state)
    }
    Function("setLiveImmersiveMode") { isOn: Boolean ->
      activity?.let { it.runOnUiThread { fillScreen(it, isOn) } }
    }

    AsyncFunction("startLiveMediaService") { title: String, message: String, mode: String, promise: Promise ->
      // Before the service: a call needs the timers even if the system refuses it.
      timers.hold()
      MediaService.start(context, title, message, mode) { failure ->
        if (failure == null) promise.resolve(null)
        else promise.reject(CodedException("ERR_MEDIA_SERVICE", failure.message, failure))
      }
    }.runOnQueue(Queues.MAIN)
    AsyncFunction("stopLiveMediaService") {
      timers.release()
      MediaService.stop(context)
    }.runOnQueue(Queues.MAIN)

    AsyncFunction("showIncomingCallNotification") { callId: String, peerImUserId: String, mediaType: String, callerName: String ->
      ring.stop(callId)
      val call = IncomingCall(callId, peerImUserId, mediaType, callerName)
      CallNotification.show(context, call, isInFront = activity?.hasWindowFocus() == true)
    }.runOnQueue(Queues.MAIN)
    AsyncFunction("cancelIncomingCallNotification") { callId: String? ->
      CallNotification.cancel(context, callId)
    }.runOnQueue(Queues.MAIN)
    AsyncFunction("startIncomingCallRing") { callId: String -> ring.start(callId) }
      .runOnQueue(Queues.MAIN)
    AsyncFunction("stopIncomingCallRing") { callId: String? -> ring.stop(callId) }
      .runOnQueue(Queues.MAIN)
    AsyncFunction("consumeCallNotificationAction") { CallChoice.take(context) }
    AsyncFunction("openIncomingCallSettings") { kind: String -> openSettings(kind) }
      .runOnQueue(Queues.MAIN)
  }

  /** The settings of the build, and the version that is really installed. */
  private fun readRecord(): Map<String, Any?> {
    // The build writes this file.
    val config = context.assets.open("app.config").bufferedReader().use { JSONObject(it.readText()) }
    val built = config.optJSONObject("extra")?.optJSONObject("appConfig") ?: JSONObject()
    val record = built.keys().asSequence().associateWith { built.get(it) }
    val installed = context.packageManager.getPackageInfo(context.packageName, 0)
    val code = if (Build.VERSION.SDK_INT < Build.VERSION_CODES.P) installed.versionCode
    else installed.longVersionCode.toInt()
    return record + mapOf("APP_VERSION_NAME" to installed.versionName, "APP_VERSION_CODE" to code)
  }

  private fun shareImage(path: String, title: String?, type: String) {
    // The provider of expo-file-system, which knows the app's own folders alone: a picture that was drawn
    // for sharing may lie on a memory card.
    val provider = "${context.packageName}.FileSystemFileProvider"
    val drawn = File(path)
    val file = if (drawn.startsWith(context.dataDir)) drawn
    else drawn.copyTo(File(context.cacheDir, drawn.name), overwrite = true)
    val picture = FileProvider.getUriForFile(context, provider, file)
    val request = Intent(Intent.ACTION_SEND)
      .setType(type)
      .putExtra(Intent.EXTRA_STREAM, picture)
      .addFlags(Intent.FLAG_GRANT_READ_URI_PERMISSION)
    // Lets the system's share sheet read the picture for its preview.
    request.clipData = ClipData.newRawUri(null, picture)
    val page = activity ?: throw Exceptions.MissingActivity()
    page.startActivity(Intent.createChooser(request, title))
  }

  /** Hides or shows the system's bars; hidden ones come back for a moment when the user swipes from an edge. */
  @Suppress("DEPRECATION")
  private fun fillScreen(activity: Activity, isOn: Boolean) {
    val bars = View.SYSTEM_UI_FLAG_FULLSCREEN or
      View.SYSTEM_UI_FLAG_HIDE_NAVIGATION or
      View.SYSTEM_UI_FLAG_IMMERSIVE_STICKY
    val page = activity.window.decorView
    val others = page.systemUiVisibility and bars.inv()
    page.systemUiVisibility = if (isOn) others or bars else others
  }

  private fun openSettings(kind: String): Boolean {
    val intent = if (kind == "callPopup") {
      Intent(Settings.ACTION_MANAGE_OVERLAY_PERMISSION, Uri.parse("package:${context.packageName}"))
    } else {
      Intent(Settings.ACTION_APP_NOTIFICATION_SETTINGS)
        .putExtra(Settings.EXTRA_APP_PACKAGE, context.packageName)
    }
    return try {
      context.startActivity(intent.addFlags(Intent.FLAG_ACTIVITY_NEW_TASK))
      true
    } catch (_: ActivityNotFoundException) {
      false
    }
  }
}
