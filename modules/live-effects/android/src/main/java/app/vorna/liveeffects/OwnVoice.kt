package app.vorna.liveeffects

import android.media.AudioAttributes
import android.media.AudioFormat
import android.media.AudioTrack
import com.livekit.reactnative.audio.processing.AudioProcessorInterface
import java.nio.ByteBuffer
import java.nio.ByteOrder

/** The loudest sample of the microphone, which the phone plays as 1. */
private const val LOUDEST = 32_768f
private const val PIECES_A_SECOND = 100

/** Changes the microphone's sound before it is sent. The live room's audio thread calls it a hundred times a second. */
object OwnVoice : AudioProcessorInterface {
  private var voice = Voice(1f, 0f, 0f, 0f)
  private var earVolume = 0f
  /** Created anew for each voice and sample rate. */
  private var colour: VoiceColour? = null
  private var ear: AudioTrack? = null
  private var samples = FloatArray(0)

  /** `earVolume`, from 0 to 1, is how loud hosts hear their own voice. */
  @Synchronized
  fun change(voice: Voice, earVolume: Float) {
    this.voice = voice
    this.earVolume = earVolume
    colour = null
    if (earVolume == 0f) closeEar() else ear?.setVolume(earVolume)
  }

  override fun isEnabled() = true
  override fun getName() = "voice"
  override fun initializeAudioProcessing(sampleRateHz: Int, numChannels: Int) = Unit
  override fun resetAudioProcessing(newRate: Int) = Unit

  @Synchronized
  override fun processAudio(numBands: Int, numFrames: Int, buffer: ByteBuffer) {
    if (voice.isNatural && earVolume == 0f) return
    val piece = buffer.order(ByteOrder.nativeOrder()).asFloatBuffer()
    val rate = piece.capacity() * PIECES_A_SECOND
    if (samples.size != piece.capacity()) {
      samples = FloatArray(piece.capacity())
      colour = null
      closeEar()
    }
    piece.get(samples)
    if (!voice.isNatural) {
      val colour = this.colour ?: VoiceColour(voice, rate).also { this.colour = it }
      colour.change(samples)
      piece.position(0)
      piece.put(samples)
    }
    if (earVolume == 0f) return
    for (at in samples.indices) samples[at] /= LOUDEST
    // Nothing on the audio thread catches an error: it would end the app.
    val ear = this.ear ?: runCatching { openEar(rate) }.getOrNull().also { this.ear = it }
    if (ear == null) earVolume = 0f
    else ear.write(samples, 0, samples.size, AudioTrack.WRITE_NON_BLOCKING)
  }

  private fun closeEar() {
    ear?.release()
    ear = null
  }

  private fun openEar(rate: Int): AudioTrack {
    val format = AudioFormat.Builder()
      .setEncoding(AudioFormat.ENCODING_PCM_FLOAT)
      .setSampleRate(rate)
      .setChannelMask(AudioFormat.CHANNEL_OUT_MONO)
      .build()
    val attributes = AudioAttributes.Builder()
      .setUsage(AudioAttributes.USAGE_VOICE_COMMUNICATION)
      .setContentType(AudioAttributes.CONTENT_TYPE_SPEECH)
      .build()
    val track = AudioTrack.Builder()
      .setAudioFormat(format)
      .setAudioAttributes(attributes)
      .setPerformanceMode(AudioTrack.PERFORMANCE_MODE_LOW_LATENCY)
      .build()
    track.setVolume(earVolume)
    track.play()
    return track
  }
}
