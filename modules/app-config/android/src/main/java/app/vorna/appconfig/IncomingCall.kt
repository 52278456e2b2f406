package app.vorna.appconfig

import android.content.Context
import android.content.Intent
import android.net.Uri

/** An incoming call, as intents carry it between the notification, its buttons and the page of a locked phone. */
class IncomingCall(
  val callId: String,
  val peerImUserId: String,
  val mediaType: String,
  val callerName: String,
) {
  val isVideo: Boolean
    get() = mediaType == "video"

  /** An intent for one of our own classes; the call's id keeps the intents of two calls apart. */
  fun intent(context: Context, target: Class<*>, action: String): Intent =
    Intent(context, target)
      .setAction(action)
      .setData(Uri.fromParts("call", callId, null))
      .putExtra("peerImUserId", peerImUserId)
      .putExtra("mediaType", mediaType)
      .putExtra("callerName", callerName)

  companion object {
    fun of(intent: Intent): IncomingCall? {
      val callId = intent.data?.schemeSpecificPart ?: return null
      fun text(name: String) = intent.getStringExtra(name) ?: ""
      return IncomingCall(callId, text("peerImUserId"), text("mediaType"), text("callerName"))
    }
  }
}
