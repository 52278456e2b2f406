package app.vorna.appconfig

import android.app.DownloadManager
import android.content.ContentValues
import android.content.Context
import android.net.Uri
import android.os.Build
import android.os.Environment
import android.provider.MediaStore
import android.webkit.MimeTypeMap
import java.io.File
import java.io.IOException
import java.io.OutputStream

private const val FOLDER = "Vorna"

/** The MIME type that fits the name's ending: for any other type, the system would add a second ending. */
private fun typeOf(name: String): String {
  val ending = name.substringAfterLast('.', "").lowercase()
  return MimeTypeMap.getSingleton().getMimeTypeFromExtension(ending) ?: "application/octet-stream"
}

private fun copy(context: Context, source: Uri, target: OutputStream?) {
  val bytes = context.contentResolver.openInputStream(source)
  if (bytes == null || target == null) throw IOException("$source can't be copied")
  target.use { bytes.use { it.copyTo(target) } }
}

/** Copies a file to the phone's downloads, where the user and other apps find it. */
fun saveToDownloads(context: Context, source: Uri, name: String) {
  if (Build.VERSION.SDK_INT < Build.VERSION_CODES.Q) return saveBeforeAndroid10(context, source, name)
  val files = context.contentResolver
  val entry = ContentValues()
  entry.put(MediaStore.MediaColumns.DISPLAY_NAME, name)
  entry.put(MediaStore.MediaColumns.MIME_TYPE, typeOf(name))
  entry.put(MediaStore.MediaColumns.RELATIVE_PATH, "${Environment.DIRECTORY_DOWNLOADS}/$FOLDER")
  // Other apps see the file once it is complete.
  entry.put(MediaStore.MediaColumns.IS_PENDING, 1)
  val saved = files.insert(MediaStore.Downloads.EXTERNAL_CONTENT_URI, entry)
    ?: throw IOException("The downloads take no $name")
  try {
    copy(context, source, files.openOutputStream(saved))
    val whole = ContentValues()
    whole.put(MediaStore.MediaColumns.IS_PENDING, 0)
    files.update(saved, whole, null, null)
  } catch (failure: Exception) {
    files.delete(saved, null, null)
    throw failure
  }
}

/** Needs the user's permission to write to the phone's storage. */
@Suppress("DEPRECATION")
private fun saveBeforeAndroid10(context: Context, source: Uri, name: String) {
  val folder = Environment.getExternalStoragePublicDirectory(Environment.DIRECTORY_DOWNLOADS)
  folder.mkdirs()
  // A name has room for 255 bytes, and a letter takes up to three.
  val file = File(folder, "${System.currentTimeMillis()}-${name.takeLast(80)}")
  try {
    copy(context, source, file.outputStream())
  } catch (failure: Exception) {
    file.delete()
    throw failure
  }
  context.getSystemService(DownloadManager::class.java)
    ?.addCompletedDownload(name, name, true, typeOf(name), file.path, file.length(), true)
}
