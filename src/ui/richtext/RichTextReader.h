#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "text/FontCodes.h"

// What a tag of a rich text says. Texts point into the text that was read.
struct RichTextTag : FontCodes {
    enum Kind {
        NONE,
        COLOR,
        IMAGE,
        SCENE,
        URL,
        ICON,
        SERIAL,
        GASHA_PROBABILITY,
        AREA_MAP,
        GASHA,
        SALE,
        EXCHANGE,
        RUN_GAME,
        UNLOCK_AREA_MAP,
        TWITTER,
        VINCLA_DECK_EDIT,
        FACEBOOK,
        NAVER_CAFE,
        CHARACTER,
        IMMERSIVE_CHARACTER,
    };
    struct Character {
        int64_t id = 0;
        int64_t illustId = -1;
        int limitBreak = -1;
        int effect = -1;
    };

    Kind kind = NONE;
    // How the tag begins, which is also what jumps go by.
    std::string_view head;
    std::string_view imageFile;
    // An address or a serial code. A serial tag that is broken off has none, only its comment.
    std::string_view target;
    std::string_view comment;
    // 0 when the tag names none.
    FONT_ALIGNMENT alignment = {};
    // 0 for the base colour.
    FONT_COLOR color = {};
    int areaId = 0;
    int questId = 0;
    int eventId = 0;
    int eventGroupId = 0;
    int64_t gashaId = 0;
    std::vector<Character> characters;
};

// Steps through a rich text: characters, line breaks and tags. Bytes that are no text and broken
// tags are passed over. The time it takes grows with the text's length, whatever it holds.
class RichTextReader {
public:
    enum class Token { End, Character, LineBreak, Tag };

    // In a plain text, tags are characters.
    RichTextReader(std::string_view text, bool isPlain) : m_text(text), m_isPlain(isPlain) {}

    Token next();

    std::string_view character() const { return m_character; }
    const RichTextTag& tag() const { return m_tag; }

private:
    // Finds a character after a place, and remembers it for the next question.
    struct Finder {
        char wanted;
        size_t from = 0;
        size_t found = 0;
        bool isFresh = true;
    };
    size_t find(Finder& finder, size_t from) const;

    bool readTag();
    // These read from m_position, and go on only when they find what they ask for.
    bool take(std::string_view expected);
    std::string_view takeUntil(size_t end);
    // A value in quotes after its name.
    std::string_view takeAttribute(std::string_view name);
    bool readColor();
    bool readFile();
    bool readUrl();
    bool readSerial();
    bool readCharacters();

    std::string_view m_text;
    bool m_isPlain;
    size_t m_position = 0;
    std::string_view m_character;
    RichTextTag m_tag;
    bool m_hasBrokenTag = false;
    Finder m_close{'>'};
    Finder m_quote{'"'};
    Finder m_space{' '};
};
