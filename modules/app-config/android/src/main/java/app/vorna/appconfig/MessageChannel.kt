package app.vorna.appconfig

import android.app.NotificationChannel
import android.app.NotificationManager
import android.content.Context

/** `platform/push` and the chat service show messages in it. Called at each start, it speaks the phone's language. */
fun createMessageChannel(context: Context) {
  val name = context.getString(R.string.vorna_messages)
  val channel = NotificationChannel("messages", name, NotificationManager.IMPORTANCE_HIGH)
  context.getSystemService(NotificationManager::class.java)?.createNotificationChannel(channel)
}
