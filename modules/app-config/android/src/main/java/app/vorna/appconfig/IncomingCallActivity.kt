package app.vorna.appconfig

import android.app.Activity
import android.app.KeyguardManager
import android.content.Intent
import android.graphics.Color
import android.os.Bundle
import android.os.Handler
import android.os.Looper
import android.view.Gravity
import android.view.ViewGroup.LayoutParams.WRAP_CONTENT
import android.view.WindowManager
import android.widget.Button
import android.widget.LinearLayout
import android.widget.TextView
import java.lang.ref.WeakReference

/**
 * Shows an incoming call over the lock screen. Only this page shows there: the app itself, with all its chats,
 * opens once the phone is unlocked.
 */
class IncomingCallActivity : Activity() {
  private val clock = Handler(Looper.getMainLooper())
  private var call: IncomingCall? = null

  override fun onCreate(savedInstanceState: Bundle?) {
    super.onCreate(savedInstanceState)
    @Suppress("DEPRECATION")
    window.addFlags(
      WindowManager.LayoutParams.FLAG_SHOW_WHEN_LOCKED or
        WindowManager.LayoutParams.FLAG_TURN_SCREEN_ON or
        WindowManager.LayoutParams.FLAG_KEEP_SCREEN_ON,
    )
    show(intent)
  }

  override fun onNewIntent(intent: Intent) {
    super.onNewIntent(intent)
    show(intent)
  }

  override fun onDestroy() {
    clock.removeCallbacksAndMessages(null)
    super.onDestroy()
  }

  private fun show(intent: Intent) {
    val call = IncomingCall.of(intent)
    // The call may have ended before this page opened.
    if (call == null || !CallNotification.isShown(this, call.callId)) return finish()
    this.call = call
    page = WeakReference(this)
    clock.removeCallbacksAndMessages(null)
    clock.postDelayed(::finish, CallNotification.RINGS_MS)
    val kind = getString(if (call.isVideo) R.string.vorna_video_call else R.string.vorna_voice_call)
    val buttons = LinearLayout(this)
    buttons.addView(button(R.string.vorna_decline, DECLINE_COLOUR) { decline(call) })
    buttons.addView(button(R.string.vorna_accept, ACCEPT_COLOUR) { accept(call) })
    val column = LinearLayout(this)
    column.orientation = LinearLayout.VERTICAL
    column.gravity = Gravity.CENTER
    column.setBackgroundColor(GROUND_COLOUR)
    if (call.callerName.isNotEmpty()) column.addView(text(call.callerName, 32f))
    column.addView(text(kind, 18f))
    column.addView(buttons, LinearLayout.LayoutParams(WRAP_CONTENT, WRAP_CONTENT))
    setContentView(column)
  }

  private fun dp(value: Int) = (value * resources.displayMetrics.density).toInt()

  private fun text(content: String, size: Float) = TextView(this).apply {
    text = content
    textSize = size
    gravity = Gravity.CENTER
    maxLines = 2
    setTextColor(Color.WHITE)
    setPadding(dp(24), dp(8), dp(24), dp(8))
  }

  private fun button(label: Int, colour: Int, pressed: () -> Unit) = Button(this).apply {
    setText(label)
    setTextColor(Color.WHITE)
    background.setTint(colour)
    setOnClickListener { pressed() }
    layoutParams = LinearLayout.LayoutParams(dp(136), dp(64)).apply {
      setMargins(dp(12), dp(64), dp(12), 0)
    }
  }

  private fun decline(call: IncomingCall) {
    CallChoice.keep(this, CallChoice.DECLINE, call)
    finish()
  }

  private fun accept(call: IncomingCall) {
    val keyguard = getSystemService(KeyguardManager::class.java)
    if (keyguard?.isKeyguardLocked != true) return join(call)
    keyguard.requestDismissKeyguard(
      this,
      object : KeyguardManager.KeyguardDismissCallback() {
        override fun onDismissSucceeded() = join(call)
      },
    )
  }

  private fun join(call: IncomingCall) {
    startActivity(call.intent(this, CallChoiceActivity::class.java, CallChoice.ACCEPT))
    finish()
  }

  companion object {
    private val GROUND_COLOUR = Color.rgb(17, 24, 39)
    private val ACCEPT_COLOUR = Color.rgb(22, 163, 74)
    private val DECLINE_COLOUR = Color.rgb(220, 38, 38)
    private var page = WeakReference<IncomingCallActivity>(null)

    /** Closes the page if it shows this call; without an id, for any call. */
    fun close(callId: String?) {
      val shown = page.get() ?: return
      shown.runOnUiThread { if (callId == null || shown.call?.callId == callId) shown.finish() }
    }
  }
}
