package app.vorna.appconfig

import android.content.Context
import android.graphics.Bitmap
import android.graphics.BitmapFactory
import android.graphics.Canvas
import android.graphics.Color
import android.graphics.ColorMatrix
import android.graphics.ColorMatrixColorFilter
import android.graphics.Matrix
import android.graphics.Paint
import android.graphics.RectF
import android.media.ExifInterface
import android.net.Uri
import java.io.File
import java.io.IOException
import java.io.InputStream
import java.nio.ByteBuffer
import kotlin.math.max
import kotlin.math.min
import kotlin.math.roundToInt

/** The picture types that every phone and browser can show. */
private val COMMON = listOf("image/jpeg", "image/png", "image/webp", "image/gif")

/** The most pixels to decode: they take 100 MB, and more would end the app on a small phone. */
private const val MOST_UNPACKED = 25_000_000

private val INVERTED = ColorMatrixColorFilter(
  ColorMatrix(
    floatArrayOf(
      -1f, 0f, 0f, 0f, 255f,
      0f, -1f, 0f, 0f, 255f,
      0f, 0f, -1f, 0f, 255f,
      0f, 0f, 0f, 1f, 0f,
    ),
  ),
)

/** Turns a photo upright: cameras store it as the sensor saw it, with its orientation beside it. */
private fun uprightOf(orientation: Int) = Matrix().apply {
  when (orientation) {
    ExifInterface.ORIENTATION_ROTATE_180, ExifInterface.ORIENTATION_FLIP_VERTICAL -> setRotate(180f)
    ExifInterface.ORIENTATION_ROTATE_90, ExifInterface.ORIENTATION_TRANSPOSE -> setRotate(90f)
    ExifInterface.ORIENTATION_ROTATE_270, ExifInterface.ORIENTATION_TRANSVERSE -> setRotate(270f)
  }
  when (orientation) {
    ExifInterface.ORIENTATION_FLIP_HORIZONTAL,
    ExifInterface.ORIENTATION_FLIP_VERTICAL,
    ExifInterface.ORIENTATION_TRANSPOSE,
    ExifInterface.ORIENTATION_TRANSVERSE -> postScale(-1f, 1f)
  }
}

/** The whole picture; with `centre`, a square out of its middle whose side is that part of the shorter one. */
private fun areaOf(picture: Bitmap, centre: Double?): RectF {
  val area = RectF(0f, 0f, picture.width.toFloat(), picture.height.toFloat())
  if (centre != null) {
    val side = min(area.width(), area.height()) * centre.toFloat()
    area.inset((area.width() - side) / 2, (area.height() - side) / 2)
  }
  return area
}

/**
 * Draws a picture into a new file, upright and with no side longer than `longest`; null if it can be used as it is.
 * A large photo is decoded at a lower resolution, to save memory. With `centre`, only that part of its middle is drawn.
 */
fun redrawPicture(
  context: Context,
  source: Uri,
  longest: Int,
  quality: Double,
  isInverted: Boolean,
  centre: Double?,
): Map<String, Any>? {
  fun open(): InputStream =
    context.contentResolver.openInputStream(source) ?: throw IOException("$source is not there")

  val facts = BitmapFactory.Options()
  facts.inJustDecodeBounds = true
  open().use { BitmapFactory.decodeStream(it, null, facts) }
  val side = if (centre == null) {
    max(facts.outWidth, facts.outHeight)
  } else {
    (min(facts.outWidth, facts.outHeight) * centre).toInt()
  }
  val isAnimation = facts.outMimeType == "image/gif"
  if (!isInverted && centre == null && (isAnimation || (side <= longest && facts.outMimeType in COMMON))) return null

  val wanted = BitmapFactory.Options()
  wanted.inSampleSize = Integer.highestOneBit(max(1, side / longest))
  while (facts.outWidth / wanted.inSampleSize * (facts.outHeight / wanted.inSampleSize) > MOST_UNPACKED) {
    wanted.inSampleSize *= 2
  }
  val unpacked = open().use { BitmapFactory.decodeStream(it, null, wanted) }
    ?: throw IOException("$source is no picture")
  val orientation = open().use {
    ExifInterface(it).getAttributeInt(ExifInterface.TAG_ORIENTATION, ExifInterface.ORIENTATION_NORMAL)
  }
  val place = uprightOf(orientation)
  val area = areaOf(unpacked, centre)
  val scale = min(1f, longest / max(area.width(), area.height()))
  place.postScale(scale, scale)
  place.mapRect(area)
  place.postTranslate(-area.left, -area.top)

  val isPng = facts.outMimeType == "image/png"
  val drawn = Bitmap.createBitmap(
    max(1, area.width().roundToInt()),
    max(1, area.height().roundToInt()),
    Bitmap.Config.ARGB_8888,
  )
  // JPEG has no transparency: without this, transparent parts would turn black.
  if (!isPng) drawn.eraseColor(Color.WHITE)
  val paint = Paint(Paint.FILTER_BITMAP_FLAG)
  if (isInverted) paint.colorFilter = INVERTED
  Canvas(drawn).drawBitmap(unpacked, place, paint)
  unpacked.recycle()

  val file = File.createTempFile("picture-", if (isPng) ".png" else ".jpg", context.cacheDir)
  val format = if (isPng) Bitmap.CompressFormat.PNG else Bitmap.CompressFormat.JPEG
  file.outputStream().use { drawn.compress(format, (quality * 100).roundToInt(), it) }
  val answer = mapOf(
    "uri" to Uri.fromFile(file).toString(),
    "type" to if (isPng) "image/png" else "image/jpeg",
    "fileSize" to file.length().toDouble(),
    "width" to drawn.width,
    "height" to drawn.height,
  )
  drawn.recycle()
  return answer
}

/** The pixels of a picture, four bytes each (red, green, blue, opacity), row by row from the top left. */
fun pixelsOf(context: Context, source: Uri): ByteArray {
  val picture = context.contentResolver.openInputStream(source).use { BitmapFactory.decodeStream(it) }
    ?: throw IOException("$source is no picture")
  val pixels = ByteBuffer.allocate(picture.byteCount)
  picture.copyPixelsToBuffer(pixels)
  picture.recycle()
  return pixels.array()
}
