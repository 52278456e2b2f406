package app.vorna.liveeffects

import kotlin.math.PI
import kotlin.math.abs
import kotlin.math.exp
import kotlin.math.pow
import kotlin.math.sin

/** The length of a grain, a short piece of sound. Two overlap and fade into each other, so that no seam is heard. */
private const val GRAIN_S = 0.08f
/** The delays of the echoes, different enough that they never fall together. */
private val WALLS_S = floatArrayOf(0.0297f, 0.0371f, 0.0411f, 0.0437f)

/** The sound that a host has chosen for their voice. */
class Voice(
  /** The factor by which the voice gets higher; 1 changes nothing. */
  val pitch: Float,
  /** The time until the echo has faded, and its share of the sound; 0 for no echo. */
  val echoSeconds: Float,
  val echoShare: Float,
  /** The echo is dull above this frequency, in Hz. */
  val echoHighest: Float,
) {
  val isNatural = pitch == 1f && echoShare == 0f
}

/** The latest samples, for echoes and grains. */
private class Past(size: Int) {
  private val samples = FloatArray(size)
  private var at = 0

  fun add(sample: Float) {
    at = (at + 1) % samples.size
    samples[at] = sample
  }

  /** The sample `ago` samples before the newest; between two of them, a value in proportion. */
  fun heard(ago: Float): Float {
    val whole = ago.toInt()
    val one = samples[(at - whole + samples.size) % samples.size]
    val next = samples[(at - whole - 1 + samples.size) % samples.size]
    return one + (next - one) * (ago - whole)
  }
}

/** Changes the sound of a voice, sample by sample. */
class VoiceColour(private val voice: Voice, rate: Int) {
  private val grain = (GRAIN_S * rate).toInt()
  private val reach = abs(voice.pitch - 1) * grain
  private val past = Past(reach.toInt() + 2)
  private var time = 0

  private val walls = WALLS_S.map { (it * rate).toInt() }
  private val echoes = walls.map { Past(it + 2) }
  private val dulled = FloatArray(walls.size)
  private val fading = WALLS_S.map { 0.001f.pow(it / voice.echoSeconds.coerceAtLeast(0.01f)) }
  private val dullness = exp(-2 * PI.toFloat() * voice.echoHighest / rate)

  fun change(samples: FloatArray) {
    for (at in samples.indices) samples[at] = withEcho(higher(samples[at]))
  }

  /** Changes the pitch by playing overlapping grains faster or slower. */
  private fun higher(sample: Float): Float {
    if (reach == 0f) return sample
    past.add(sample)
    time = (time + 1) % grain
    return piece(time) + piece((time + grain / 2) % grain)
  }

  private fun piece(at: Int): Float {
    val part = at.toFloat() / grain
    val volume = sin(PI.toFloat() * part).pow(2)
    return volume * past.heard(reach * if (voice.pitch > 1) 1 - part else part)
  }

  private fun withEcho(sample: Float): Float {
    if (voice.echoShare == 0f) return sample
    var echo = 0f
    for (wall in walls.indices) {
      val returned = echoes[wall].heard(walls[wall].toFloat() - 1)
      dulled[wall] = returned + (dulled[wall] - returned) * dullness
      echoes[wall].add(sample + dulled[wall] * fading[wall])
      echo += returned / walls.size
    }
    return sample * (1 - voice.echoShare / 2) + echo * voice.echoShare
  }
}
