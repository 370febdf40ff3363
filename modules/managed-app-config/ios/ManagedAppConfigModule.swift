import ExpoModulesCore

public final class ManagedAppConfigModule: Module {
  public func definition() -> ModuleDefinition {
    Name("ManagedAppConfig")

    AsyncFunction("getConfig") { () -> [String: Any] in
      // The system puts the device management's values under this key of the app's own defaults.
      return UserDefaults.standard.dictionary(forKey: "com.apple.configuration.managed") ?? [:]
    }
  }
}
