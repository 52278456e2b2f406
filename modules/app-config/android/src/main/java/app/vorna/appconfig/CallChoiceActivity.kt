package app.vorna.appconfig

import android.app.Activity
import android.content.BroadcastReceiver
import android.content.Context
import android.content.Intent
import android.os.Bundle

/** Takes the choice on a notification and opens the app. Other apps can't start it, unlike the app's main activity. */
class CallChoiceActivity : Activity() {
  override fun onCreate(savedInstanceState: Bundle?) {
    super.onCreate(savedInstanceState)
    val call = IncomingCall.of(intent)
    val action = intent.action
    if (call != null && action != null) CallChoice.keep(this, action, call)
    openApp(this)
    finish()
  }
}

/** Declines a call without opening the app. */
class CallDeclinedReceiver : BroadcastReceiver() {
  override fun onReceive(context: Context, intent: Intent) {
    IncomingCall.of(intent)?.let { CallChoice.keep(context, CallChoice.DECLINE, it) }
  }
}

fun appIntent(context: Context): Intent? =
  context.packageManager.getLaunchIntentForPackage(context.packageName)

fun openApp(context: Context) {
  appIntent(context)?.let { context.startActivity(it.addFlags(Intent.FLAG_ACTIVITY_NEW_TASK)) }
}
