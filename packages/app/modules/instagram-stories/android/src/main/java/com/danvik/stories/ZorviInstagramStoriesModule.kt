package com.danvik.stories

import android.content.Intent
import androidx.core.content.FileProvider
import expo.modules.kotlin.Promise
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import expo.modules.kotlin.records.Field
import expo.modules.kotlin.records.Record
import java.io.File

/** A subclass, because Android doesn't allow two providers with the same class name. */
class StoriesFileProvider : FileProvider()

class ShareOptions : Record {
  @Field
  val appId: String = ""

  @Field
  val backgroundImage: String = ""

  @Field
  val backgroundVideo: String = ""
}

/** Shares an image or video from the app's cache to Instagram Stories. */
class ZorviInstagramStoriesModule : Module() {
  /** Resolved when the user returns: Instagram reads the file after it has opened, so it must not be deleted before. */
  @Volatile
  private var sharing: Promise? = null

  override fun definition() = ModuleDefinition {
    Name("ZorviInstagramStories")

    AsyncFunction("share") { options: ShareOptions, promise: Promise ->
      val activity = appContext.currentActivity ?: throw Exceptions.MissingActivity()
      val isVideo = options.backgroundVideo.isNotEmpty()
      val file = File(if (isVideo) options.backgroundVideo else options.backgroundImage)
      val uri = FileProvider.getUriForFile(activity, "${activity.packageName}.stories", file)
      val intent = Intent("com.instagram.share.ADD_TO_STORY")
        .putExtra("source_application", options.appId)
        .setDataAndType(uri, if (isVideo) "video/*" else "image/*")
        .addFlags(Intent.FLAG_GRANT_READ_URI_PERMISSION)
      // Throws if Instagram isn't installed.
      activity.startActivity(intent)
      sharing = promise
    }

    OnActivityEntersForeground {
      sharing?.resolve()
      sharing = null
    }
  }
}
