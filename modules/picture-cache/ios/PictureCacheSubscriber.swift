import ExpoModulesCore

/// An iPhone writes what servers answer to its disk, with the addresses that were asked: patients' words stand in both.
final class PictureCache: URLCache, @unchecked Sendable {
  override func storeCachedResponse(_ cachedResponse: CachedURLResponse, for request: URLRequest) {
    if isPicture(cachedResponse) {
      super.storeCachedResponse(cachedResponse, for: request)
    }
  }

  override func storeCachedResponse(_ cachedResponse: CachedURLResponse, for dataTask: URLSessionDataTask) {
    if isPicture(cachedResponse) {
      super.storeCachedResponse(cachedResponse, for: dataTask)
    }
  }

  private func isPicture(_ answer: CachedURLResponse) -> Bool {
    return answer.response.mimeType?.hasPrefix("image/") ?? false
  }
}

public final class PictureCacheSubscriber: ExpoAppDelegateSubscriber {
  /// Before the app begins: each of its sessions takes the cache that is there when it is made.
  public func subscriberDidRegister() {
    URLCache.shared = PictureCache(memoryCapacity: 4_000_000, diskCapacity: 50_000_000, directory: nil)
  }
}
