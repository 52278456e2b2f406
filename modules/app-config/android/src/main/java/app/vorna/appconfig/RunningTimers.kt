package app.vorna.appconfig

import com.facebook.react.bridge.Arguments
import com.facebook.react.bridge.ReactContext
import com.facebook.react.jstasks.HeadlessJsTaskConfig
import com.facebook.react.jstasks.HeadlessJsTaskContext

/**
 * Keeps the app's timers running during a call: React Native stops them while another app is in front, unless a
 * headless task runs. Used on the main thread.
 */
class RunningTimers(private val context: ReactContext) {
  private var task: Int? = null

  fun hold() {
    if (task != null) return
    val config = HeadlessJsTaskConfig("VornaTimers", Arguments.createMap(), 0, true)
    task = HeadlessJsTaskContext.getInstance(context).startTask(config)
  }

  fun release() {
    task?.let { HeadlessJsTaskContext.getInstance(context).finishTask(it) }
    task = null
  }
}
