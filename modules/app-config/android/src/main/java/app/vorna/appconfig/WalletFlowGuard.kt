package app.vorna.appconfig

import android.content.Intent
import android.os.SystemClock

/**
 * While the user answers in a wallet app, its browser may open the link of an earlier answer once more.
 * The app takes that link, but the user stays in the wallet.
 */
class WalletFlowGuard {
  // Set by the app's own thread, and read by the phone's.
  @Volatile private var state: String? = null
  @Volatile private var since = 0L

  fun set(isActive: Boolean, state: String?) {
    since = SystemClock.elapsedRealtime()
    this.state = if (isActive) state else null
  }

  fun isStray(intent: Intent): Boolean {
    val expected = state ?: return false
    val link = intent.data ?: return false
    val isReturn = link.scheme == "vorna" && (link.host == "okx" || link.host == "wallet")
    // Later, the user may have opened the link themselves.
    val isEarly = SystemClock.elapsedRealtime() - since < 8000
    return isReturn && isEarly && link.getQueryParameter("state") != expected
  }
}
