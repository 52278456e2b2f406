package app.vorna.appconfig

import android.content.Context

/** The user's choice on a call's notification. It is stored, since the app may not be running yet. */
object CallChoice {
  const val OPEN = "open"
  const val ACCEPT = "accept"
  const val DECLINE = "decline"

  private val FIELDS = listOf("action", "callId", "peerImUserId", "mediaType")

  /** Set while the app runs, which then takes the choice at once. */
  @Volatile var onChosen: (() -> Unit)? = null

  private fun stored(context: Context) =
    context.getSharedPreferences("vorna_call_choice", Context.MODE_PRIVATE)

  @Synchronized
  fun keep(context: Context, action: String, call: IncomingCall) {
    stored(context).edit()
      .putString("action", action)
      .putString("callId", call.callId)
      .putString("peerImUserId", call.peerImUserId)
      .putString("mediaType", call.mediaType)
      // At once: the process may end as soon as the button has been dealt with.
      .commit()
    CallNotification.cancel(context, call.callId)
    onChosen?.invoke()
  }

  /** Returns the stored choice once, and deletes it. */
  @Synchronized
  fun take(context: Context): Map<String, String?>? {
    val stored = stored(context)
    if (!stored.contains("action")) return null
    val choice = FIELDS.associateWith { stored.getString(it, null) }
    stored.edit().clear().commit()
    return choice
  }
}
