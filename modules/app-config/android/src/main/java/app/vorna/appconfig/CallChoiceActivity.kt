package app.vorna.appconfig

import android.app.Activity
import android.content.BroadcastReceiver
import android.content.Context
import android.content.Intent
import android.os.Bundle

/** Stands between a notification and the app, whose own activity takes intents from everybody. */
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

/** Declining opens nothing. */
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
