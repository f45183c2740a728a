import ExpoModulesCore
import UIKit

struct ShareOptions: Record {
  @Field var appId: String = ""
  @Field var backgroundImage: String = ""
  @Field var backgroundVideo: String = ""
}

/// Shares an image or video to Instagram Stories, through the clipboard.
public class ZorviInstagramStoriesModule: Module {
  public func definition() -> ModuleDefinition {
    Name("ZorviInstagramStories")

    AsyncFunction("share") { (options: ShareOptions, promise: Promise) in
      let address = "instagram-stories://share?source_application=\(options.appId)"
      guard let url = URL(string: address), UIApplication.shared.canOpenURL(url) else {
        promise.reject("notAvailable", "Instagram is not installed")
        return
      }
      let isVideo = !options.backgroundVideo.isEmpty
      let path = isVideo ? options.backgroundVideo : options.backgroundImage
      guard let data = FileManager.default.contents(atPath: path) else {
        promise.reject("noFile", "There is no file to share")
        return
      }
      let kind = isVideo ? "backgroundVideo" : "backgroundImage"
      UIPasteboard.general.setItems(
        [["com.instagram.sharedSticker.\(kind)": data]],
        options: [.expirationDate: Date().addingTimeInterval(5 * 60)]
      )
      UIApplication.shared.open(url) { isOpen in
        if isOpen {
          promise.resolve()
        } else {
          promise.reject("notAvailable", "Instagram did not open")
        }
      }
    }.runOnQueue(.main)
  }
}
