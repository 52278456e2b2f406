package app.vorna.liveeffects

import kotlin.math.abs
import kotlin.math.roundToInt
import kotlin.math.sqrt

private const val HIGHEST = 9f
/** The brightness values of a camera go from `BLACK` to `WHITE`. */
private const val BLACK = 16f
private const val WHITE = 235f
/** A larger difference between neighbouring pixels is an edge, not a wrinkle, and isn't smoothed. */
private const val EDGE = 40f
private const val GREY = 128

/** The chosen levels of smoothing, whitening and rosiness, each from 0, which changes nothing, to 9. */
class Retouch(smooth: Float, white: Float, ruddy: Float) {
  val isPlain = smooth + white + ruddy == 0f

  /** The change of a pixel towards the mean of those around it, by their difference plus 255. */
  private val softer = IntArray(511) {
    val difference = it - 255
    (difference * (smooth / HIGHEST) * (1 - abs(difference) / EDGE).coerceAtLeast(0f)).roundToInt()
  }
  private val lighter = ByteArray(256) {
    val light = ((it - BLACK) / (WHITE - BLACK)).coerceIn(0f, 1f)
    val more = (sqrt(light) - light) * 0.36f * (white / HIGHEST)
    (it + more * (WHITE - BLACK)).roundToInt().coerceIn(0, 255).toByte()
  }
  /** Makes reddish colours redder; others stay. */
  private val warmer = ByteArray(256) {
    val red = (it - GREY).coerceAtLeast(0)
    (it + red * 0.35f * (ruddy / HIGHEST)).roundToInt().coerceIn(0, 255).toByte()
  }

  /** Changes a row of brightness values; `around` has the mean of the pixels around each of them. */
  fun changeLight(row: ByteArray, around: ByteArray) {
    for (at in row.indices) {
      val own = row[at].toInt() and 255
      val near = around[at].toInt() and 255
      row[at] = lighter[own + softer[near - own + 255]]
    }
  }

  fun changeRed(row: ByteArray) {
    for (at in row.indices) row[at] = warmer[row[at].toInt() and 255]
  }
}
