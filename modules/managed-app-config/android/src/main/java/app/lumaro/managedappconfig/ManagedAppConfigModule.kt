package app.lumaro.managedappconfig

import android.content.Context
import android.content.RestrictionsManager
import android.os.Bundle
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

class ManagedAppConfigModule : Module() {
  private val context
    get() = appContext.reactContext ?: throw Exceptions.ReactContextLost()

  override fun definition() = ModuleDefinition {
    Name("ManagedAppConfig")

    AsyncFunction<Bundle>("getConfig") {
      val restrictions = context.getSystemService(Context.RESTRICTIONS_SERVICE) as RestrictionsManager
      return@AsyncFunction restrictions.applicationRestrictions
    }
  }
}
