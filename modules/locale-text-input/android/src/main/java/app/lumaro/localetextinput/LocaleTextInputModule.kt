package app.lumaro.localetextinput

import android.content.Context
import android.os.LocaleList
import android.view.inputmethod.InputMethodManager
import android.widget.TextView
import expo.modules.kotlin.functions.Queues
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

class LocaleTextInputModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("LocaleTextInput")

    AsyncFunction("setLocale") { locale: String, inputTag: Int ->
      val input = appContext.findView<TextView>(inputTag) ?: return@AsyncFunction
      input.imeHintLocales = LocaleList.forLanguageTags(locale)
      // A keyboard that is already open reads the language only when it starts again.
      val keyboards = input.context.getSystemService(Context.INPUT_METHOD_SERVICE) as InputMethodManager
      keyboards.restartInput(input)
    }.runOnQueue(Queues.MAIN)
  }
}
