package app.vorna.liveeffects

import com.oney.WebRTCModule.videoEffects.VideoFrameProcessor
import java.nio.ByteBuffer
import livekit.org.webrtc.JavaI420Buffer
import livekit.org.webrtc.SurfaceTextureHelper
import livekit.org.webrtc.VideoFrame

private const val COARSER = 6

/** One plane of a video frame: its brightness, or one of its two colours at half the size. */
private class Plane(val bytes: ByteBuffer, val stride: Int) {
  fun read(at: Int, row: ByteArray) {
    bytes.position(at * stride)
    bytes.get(row)
  }

  inline fun copyTo(other: Plane, width: Int, height: Int, change: (at: Int, row: ByteArray) -> Unit) {
    val row = ByteArray(width)
    for (at in 0 until height) {
      read(at, row)
      change(at, row)
      other.bytes.position(at * other.stride)
      other.bytes.put(row)
    }
  }
}

/** Retouches the camera's picture, for viewers and its owner alike. The camera's own thread calls it for each frame. */
object CameraRetouch : VideoFrameProcessor {
  @Volatile var retouch = Retouch(0f, 0f, 0f)

  /** Returns the retouched frame; null leaves the frame as it is. */
  override fun process(frame: VideoFrame, textures: SurfaceTextureHelper?): VideoFrame? {
    val retouch = this.retouch
    if (retouch.isPlain) return null
    val source = frame.buffer.toI420() ?: return null
    val width = source.width
    val height = source.height
    // Scaled down and up again, the picture is blurred: each pixel has the mean of those around it.
    val small = source.cropAndScale(0, 0, width, height, width / COARSER, height / COARSER)
    val blurred = small.cropAndScale(0, 0, small.width, small.height, width, height)
    small.release()
    val drawn = JavaI420Buffer.allocate(width, height)

    val near = ByteArray(width)
    val around = Plane((blurred as VideoFrame.I420Buffer).dataY, blurred.strideY)
    val light = Plane(source.dataY, source.strideY)
    light.copyTo(Plane(drawn.dataY, drawn.strideY), width, height) { at, row ->
      around.read(at, near)
      retouch.changeLight(row, near)
    }
    val (halfWidth, halfHeight) = (width + 1) / 2 to (height + 1) / 2
    val blue = Plane(source.dataU, source.strideU)
    blue.copyTo(Plane(drawn.dataU, drawn.strideU), halfWidth, halfHeight) { _, _ -> }
    val red = Plane(source.dataV, source.strideV)
    red.copyTo(Plane(drawn.dataV, drawn.strideV), halfWidth, halfHeight) { _, row ->
      retouch.changeRed(row)
    }
    blurred.release()
    source.release()
    return VideoFrame(drawn, frame.rotation, frame.timestampNs)
  }
}
