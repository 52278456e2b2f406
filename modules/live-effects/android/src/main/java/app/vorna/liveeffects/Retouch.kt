package app.vorna.liveeffects

import kotlin.math.abs
import kotlin.math.roundToInt
import kotlin.math.sqrt

private const val HIGHEST = 9f
/** A camera's light goes from here to here. */
private const val BLACK = 16f
private const val WHITE = 235f
/** What differs by more is no wrinkle but an edge, which stays. */
private const val EDGE = 40f
private const val GREY = 128

/** How a camera's picture is to change; each level goes from 0, which changes nothing, to 9. */
class Retouch(smooth: Float, white: Float, ruddy: Float) {
  val isPlain = smooth + white + ruddy == 0f

  /** By how much a point comes nearer to those around it. */
  private val softer = IntArray(511) {
    val difference = it - 255
    (difference * (smooth / HIGHEST) * (1 - abs(difference) / EDGE).coerceAtLeast(0f)).roundToInt()
  }
  private val lighter = ByteArray(256) {
    val light = ((it - BLACK) / (WHITE - BLACK)).coerceIn(0f, 1f)
    val more = (sqrt(light) - light) * 0.36f * (white / HIGHEST)
    (it + more * (WHITE - BLACK)).roundToInt().coerceIn(0, 255).toByte()
  }
  /** What is red already becomes more so; whites stay white. */
  private val warmer = ByteArray(256) {
    val red = (it - GREY).coerceAtLeast(0)
    (it + red * 0.35f * (ruddy / HIGHEST)).roundToInt().coerceIn(0, 255).toByte()
  }

  /** Changes a row of light; `around` has what lies about each of its points. */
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
