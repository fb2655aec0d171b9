/*
 * Speaks through a Java helper, which the first text starts and end() releases.
 */
#include "framework/platform/TextToSpeech.h"

#include "engine/JavaClass.h"

static const engine::JavaClass g_voice(
    "jp/co/wenara/korvel/lib/texttospeech/TextToSpeechManagerHelper");

TextToSpeech& TextToSpeech::getInstance() {
    static auto& voice = *new TextToSpeech;
    return voice;
}

void TextToSpeech::say(const std::string& text) {
    if (!m_isReady) {
        // Tried again with each text until it succeeds; the texts before that are dropped, not
        // kept.
        m_isReady = g_voice.call<bool>("initialize").value_or(false);
    }
    if (m_isReady) {
        g_voice.call("say", text);
    }
}

void TextToSpeech::end() {
    if (m_isReady) {
        g_voice.call("finalization");
        m_isReady = false;
    }
}
