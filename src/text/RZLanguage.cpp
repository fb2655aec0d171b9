/*
 * Keeps the display language in memory and in the main store, and accepts only one for which the
 * normal font has a face. Reads go to memory first and to the store until a usable value is found.
 * A change sets both places, then passes the language on to the addresses and fonts.
 */
#include "text/RZLanguage.h"

#include "db/models/StoredValue.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/Log.h"
#include "text/font.h"

namespace {

const StoredValue<int> CURRENT_LANGUAGE("current_language", RZLanguage::LANGUAGE_NONE, Store::Main);
const StoredValue<bool> DOING_SWITCH_LANGUAGE("doing_switch_language", false, Store::Main);

// The normal font's record has a face for each language that the texts are written in.
bool hasTexts(int language) {
    // The range is checked first, since the record would answer an index out of range with its
    // Japanese entry, and -1 would seem to have texts.
    return language >= 0 && language < RZLanguage::LANGUAGE_COUNT &&
           rzresource::font::RZ_FONT_NORMAL.text[RZLanguage::LANGUAGE_TYPE(language)];
}

}  // namespace

RZLanguage::LANGUAGE_TYPE RZLanguage::m_language = LANGUAGE_NONE;
RZLanguage::LANGUAGE_TYPE RZLanguage::m_modelChangeOriginLanguage = LANGUAGE_NONE;

RZLanguage::LANGUAGE_TYPE RZLanguage::getCurrentLanguage() {
    if (m_language != LANGUAGE_NONE) {
        return m_language;
    }
    const int stored = CURRENT_LANGUAGE();
    if (!hasTexts(stored)) {
        // The default isn't kept in m_language, so the next call asks the store again.
        return LANGUAGE_TYPE(KorvelCommon::m_default_language);
    }
    return m_language = LANGUAGE_TYPE(stored);
}

void RZLanguage::setCurrentLanguage(LANGUAGE_TYPE language) {
    if (!hasTexts(language)) {
        logMessage(LogLevel::Warning, "RZLanguage", "no texts in language %d", language);
        // The rest still runs with the language in force, so the addresses and faces are set even
        // after a refusal.
        language = getCurrentLanguage();
    }
    m_language = language;
    // Each start comes here, and a write waits for the disk.
    if (CURRENT_LANGUAGE() != language) {
        CURRENT_LANGUAGE.set(language);
    }

    KorvelCommon::switchAgreementFileApi(language);
    KorvelCommon::switchTwitterUrl(language);
    KorvelCommon::switchStrategyGuideUrl(language);
    KorvelCommon::switchCheatingFileApi(language);
    KorvelCommon::switchGdprUrl(language);
    // These records answer in the current language, so m_language must be set before this call.
    KorvelCommon::updateFontInfo(rzresource::font::RZ_FONT_NORMAL.get(),
                                 rzresource::font::RZ_FONT_NORMAL.getFontFile(),
                                 rzresource::font::RZ_FONT_NUMBER.get());
}

bool RZLanguage::isChangeable(LANGUAGE_TYPE language) {
    return hasTexts(language) && language != getCurrentLanguage();
}

const char* RZLanguage::getLanguageCode() {
    return LANGUAGE_CODES[getCurrentLanguage()];
}

RZLanguage::LANGUAGE_TYPE RZLanguage::getLanguageTypeFromString(std::string_view code) {
    // The loop ends before "non", the fifth code, so that one gives LANGUAGE_NONE like any unknown
    // code. Case matters: "JA" isn't found.
    for (int language = 0; language < LANGUAGE_COUNT; ++language) {
        if (code == LANGUAGE_CODES[language]) {
            return LANGUAGE_TYPE(language);
        }
    }
    return LANGUAGE_NONE;
}

void RZLanguage::setIsDoingSwitchLanguage(bool flag) {
    DOING_SWITCH_LANGUAGE.set(flag);
}

bool RZLanguage::getIsDoingSwitchLanguage() {
    return DOING_SWITCH_LANGUAGE();
}
