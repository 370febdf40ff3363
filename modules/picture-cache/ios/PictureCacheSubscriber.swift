import ExpoModulesCore

/// Caches only pictures. By default an iPhone writes all responses and their addresses to its disk, and both can contain
/// what patients said.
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
  /// Runs before the app starts, since each URL session uses the cache that exists when it is created.
  public func subscriberDidRegister() {
    URLCache.shared = PictureCache(memoryCapacity: 4_000_000, diskCapacity: 50_000_000, directory: nil)
  }
}
