#pragma once

#include <string_view>

// The display language. Only a language that has texts can be set; today that is Japanese.
class RZLanguage {
public:
    enum LANGUAGE_TYPE : int {
        LANGUAGE_NONE = -1,
        LANGUAGE_JAPANESE,
        LANGUAGE_ENGLISH,
        LANGUAGE_FRENCH,
        LANGUAGE_KOREAN,
        LANGUAGE_COUNT,
    };

    // Always one of the languages, so that it can index a table's record.
    static LANGUAGE_TYPE getCurrentLanguage();
    // Stores the language and switches the addresses and font faces that follow it. A language
    // without texts leaves the current one in force.
    static void setCurrentLanguage(LANGUAGE_TYPE language);
    static bool isChangeable(LANGUAGE_TYPE language);

    static const char* getLanguageCode();
    static LANGUAGE_TYPE getLanguageTypeFromString(std::string_view code);

    // Whether a switch has begun whose downloaded data still has to be deleted.
    static void setIsDoingSwitchLanguage(bool flag);
    static bool getIsDoingSwitchLanguage();

    // Language changes allowed per day.
    static constexpr int DISPLAY_LOCALE_CHANGE_LIMIT_COUNT = 3;
    // By language; "non" stands after them.
    static constexpr const char* LANGUAGE_CODES[] = {"ja", "en", "fr", "ko", "non"};

    // The language in force when a move of the player's data to another device began.
    static LANGUAGE_TYPE m_modelChangeOriginLanguage;

private:
    static LANGUAGE_TYPE m_language;
};
