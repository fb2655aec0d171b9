/*
 * Splits a text into characters, line breaks and tags, one for each call of next. At a "<" it
 * compares the text with the known beginnings. If one fits, readTag reads the rest into m_tag, and
 * otherwise the "<" is an ordinary character. The reading methods all move the shared m_position
 * forward through take and takeUntil, so their order must follow the order in which a tag is
 * written. A tag that can't be read is skipped and the text goes on behind it. A plain text skips
 * the search for tags altogether.
 */
#include "ui/richtext/RichTextReader.h"

#include <algorithm>
#include <charconv>

#include "framework/core/Log.h"
#include "framework/core/Utf8.h"

namespace {

// What a tag begins with, up to where its values start, and the kind it stands for.
struct Head {
    std::string_view text;
    RichTextTag::Kind kind;
};

// The first that fits decides, so longer ones stand before those they begin with.
constexpr Head kHeads[] = {
    {"<col=", RichTextTag::COLOR},
    {"<img=", RichTextTag::IMAGE},
    {"<steering_information img=", RichTextTag::SCENE},
    {"<url=", RichTextTag::URL},
    {"<icon=", RichTextTag::ICON},
    {"<serial=", RichTextTag::SERIAL},
    {"<gasha_probability", RichTextTag::GASHA_PROBABILITY},
    {"<character_id=", RichTextTag::CHARACTER},
    {"<immersive_illust_character=", RichTextTag::IMMERSIVE_CHARACTER},
    {"<area_map", RichTextTag::AREA_MAP},
    {"<gasha", RichTextTag::GASHA},
    {"<sale=", RichTextTag::SALE},
    {"<exchange=", RichTextTag::EXCHANGE},
    {"<run_game", RichTextTag::RUN_GAME},
    {"<unlock_area_map", RichTextTag::UNLOCK_AREA_MAP},
    {"<twitter", RichTextTag::TWITTER},
    {"<vincla_deck_edit ", RichTextTag::VINCLA_DECK_EDIT},
    {"<facebook", RichTextTag::FACEBOOK},
    {"<naver_cafe", RichTextTag::NAVER_CAFE},
};

constexpr size_t kMostCharacters = 5;

// 0 when there is none.
int64_t number(std::string_view text) {
    // Stays 0 if no digits come first or the number doesn't fit, as from_chars then leaves it
    // alone. Reading stops at the first other character, so "12a" gives 12.
    int64_t value = 0;
    std::from_chars(text.data(), text.data() + text.size(), value);
    return value;
}

// A number beyond 32 bits becomes 0, like a missing one, instead of being cut to some other id:
// 3000000000 gives 0.
int smallNumber(std::string_view text) {
    const int64_t value = number(text);
    return value == static_cast<int32_t>(value) ? static_cast<int>(value) : 0;
}

// Gives at least one part for a limit above 0, even if the text is empty, so the first can be used
// without a check. What lies beyond the limit is dropped: "a,b,c" with a limit of 2 gives "a" and
// "b".
std::vector<std::string_view> split(std::string_view text, char separator, size_t most) {
    std::vector<std::string_view> parts;
    while (parts.size() < most) {
        const size_t end = text.find(separator);
        parts.push_back(text.substr(0, end));
        if (end == std::string_view::npos) {
            break;
        }
        text.remove_prefix(end + 1);
    }
    return parts;
}

// ID[-LIMITBREAK[-effect]], with an illustration's id after the first for other pictures.
RichTextTag::Character readCharacter(std::string_view item, bool hasIllustration) {
    // "7-3-effect" is id 7 with limit break 3 and the effect. With an illustration,
    // "7-12-3-effect" says the same with illustration 12.
    std::vector<std::string_view> parts = split(item, '-', 5);
    RichTextTag::Character character;
    character.id = number(parts[0]);
    if (hasIllustration) {
        if (parts.size() < 2) {
            return {};
        }
        character.illustId = number(parts[1]);
        // With the id gone, the illustration is the first part, so the limit break and the effect
        // are at the same indexes in both forms.
        parts.erase(parts.begin());
    }
    // An item with more parts than the form allows keeps its id, but its limit break and effect
    // are not read.
    if (parts.size() == 2 || parts.size() == 3) {
        character.limitBreak = smallNumber(parts[1]);
    }
    if (parts.size() == 3 && parts[2] == "effect") {
        character.effect = 2;
    }
    return character;
}

}  // namespace

// Remembers the last hit, so that a text with many tags is not searched to its end again and
// again. If a search from 5 found 40, one from 12 gets 40 at once, while one from 41, or from
// before 5, searches anew. If nothing is found, the result is the text's length. It is remembered
// too, and the take that follows then fails.
size_t RichTextReader::find(Finder& finder, size_t from) const {
    if (finder.isFresh || from < finder.from || from > finder.found) {
        finder.isFresh = false;
        finder.from = from;
        finder.found = std::min(m_text.find(finder.wanted, from), m_text.size());
    }
    return finder.found;
}

RichTextReader::Token RichTextReader::next() {
    while (m_position < m_text.size()) {
        if (!m_isPlain && m_text[m_position] == '<') {
            const size_t start = m_position;
            const std::string_view rest = m_text.substr(start);
            const auto* head =
                std::find_if(std::begin(kHeads), std::end(kHeads),
                             [&](const Head& h) { return rest.starts_with(h.text); });
            if (head != std::end(kHeads)) {
                m_tag = {};
                m_tag.kind = head->kind;
                m_tag.head = head->text;
                m_position += head->text.size();
                if (readTag()) {
                    return Token::Tag;
                }
                // Only the first broken tag of a reader is logged.
                if (!std::exchange(m_hasBrokenTag, true)) {
                    logMessage(LogLevel::Error, "RZTextParser", "broken tag: %s",
                               std::string(head->text).c_str());
                }
                // The search starts at the tag's "<" because the failed reading may have run past
                // its end. In "<url=a>b c" the address is read up to the space, no image follows,
                // and the position goes back to just behind the ">", so "b c" is still shown.
                m_position = std::min(find(m_close, start) + 1, m_text.size());
                continue;
            }
        }
        Utf8Stepper stepper(m_text.substr(m_position));
        if (!stepper.next()) {
            break;
        }
        if (stepper.start() > 0) {
            // Behind the damaged bytes a tag may begin.
            m_position += stepper.start();
            continue;
        }
        m_character = stepper.bytes();
        m_position += stepper.end();
        if (m_character == "\r") {
            // "\r\n" counts as one break, and so does a "\r" alone.
            take("\n");
            return Token::LineBreak;
        }
        return m_character == "\n" ? Token::LineBreak : Token::Character;
    }
    // Further calls find nothing left and give End again.
    m_position = m_text.size();
    return Token::End;
}

// Moves on only if the expected text stands here. Otherwise the position stays, so a caller can
// try something else.
bool RichTextReader::take(std::string_view expected) {
    if (!m_text.substr(m_position).starts_with(expected)) {
        return false;
    }
    m_position += expected.size();
    return true;
}

// The end must not lie before the position, or the length would wrap around. The results of find
// and the sums cut to the text's length keep to this.
std::string_view RichTextReader::takeUntil(size_t end) {
    const std::string_view value = m_text.substr(m_position, end - m_position);
    m_position = end;
    return value;
}

// Reads one quoted value and gives an empty one if the name doesn't stand right here. If the
// closing quote is missing, the value runs to the end of the text, and the tag then fails for want
// of its ">".
std::string_view RichTextReader::takeAttribute(std::string_view name) {
    if (!take(name)) {
        return {};
    }
    // The opening quote.
    takeUntil(std::min(m_position + 1, m_text.size()));
    const std::string_view value = takeUntil(find(m_quote, m_position));
    take("\"");
    return value;
}

bool RichTextReader::readTag() {
    switch (m_tag.kind) {
    case RichTextTag::COLOR: return readColor();
    case RichTextTag::IMAGE:
    case RichTextTag::SCENE:
    case RichTextTag::ICON: return readFile();
    case RichTextTag::URL: return readUrl();
    case RichTextTag::SERIAL: return readSerial();
    case RichTextTag::CHARACTER:
    case RichTextTag::IMMERSIVE_CHARACTER: return readCharacters();
    case RichTextTag::AREA_MAP:
    case RichTextTag::UNLOCK_AREA_MAP:
        // The attributes are tried in this order. One that is left out gives 0 and the next is
        // tried at the same place, but one that comes too early hides those that should stand
        // before it.
        m_tag.areaId = smallNumber(takeAttribute(" area_id="));
        m_tag.questId = smallNumber(takeAttribute(" quest_id="));
        m_tag.eventId = smallNumber(takeAttribute(" event_id="));
        m_tag.eventGroupId = smallNumber(takeAttribute(" event_group_id="));
        break;
    case RichTextTag::GASHA: m_tag.gashaId = number(takeAttribute(" gasha_id=")); break;
    case RichTextTag::VINCLA_DECK_EDIT:
        // The space before the name already belongs to the tag's beginning.
        m_tag.eventId = smallNumber(takeAttribute("battle_event_id="));
        break;
    default: break;
    }
    // Whatever else the tag holds is passed over.
    takeUntil(find(m_close, m_position));
    return take(">");
}

// <col=N>
bool RichTextReader::readColor() {
    const std::string_view digits = takeUntil(find(m_close, m_position));
    // The check is needed because number would take "3x" for 3. A colour that is no number or out
    // of range does not break the tag: it is still read, with the colour that a new tag has.
    const bool isNumber =
        std::all_of(digits.begin(), digits.end(), [](char c) { return c >= '0' && c <= '9'; });
    const int color = isNumber ? smallNumber(digits) : 0;
    if (color > 0 && color < RichTextTag::FONT_COLOR_NONE) {
        m_tag.color = RichTextTag::FONT_COLOR(color);
    }
    return take(">");
}

// <img=FILE>
bool RichTextReader::readFile() {
    m_tag.imageFile = takeUntil(find(m_close, m_position));
    return take(">");
}

// <url=URL img=FILE align=SIDE>
bool RichTextReader::readUrl() {
    m_tag.target = takeUntil(find(m_space, m_position));
    if (!take(" img=")) {
        return false;
    }
    // The file ends at whichever comes first, the space before an alignment or the end of the tag.
    m_tag.imageFile = takeUntil(std::min(find(m_space, m_position), find(m_close, m_position)));
    if (take(" align=")) {
        const std::string_view side = takeUntil(find(m_close, m_position));
        // An unknown side gives the empty alignment, for which the parser uses its style's.
        m_tag.alignment = side == "left"     ? RichTextTag::FONT_ALIGNMENT_LEFT
                          : side == "right"  ? RichTextTag::FONT_ALIGNMENT_RIGHT
                          : side == "center" ? RichTextTag::FONT_ALIGNMENT_CENTER
                                             : RichTextTag::FONT_ALIGNMENT();
    }
    return take(">");
}

// <serial=CODE comment="TEXT">
bool RichTextReader::readSerial() {
    const std::string_view code =
        takeUntil(std::min(find(m_space, m_position), find(m_close, m_position)));
    if (!take(" comment=")) {
        return false;
    }
    takeUntil(std::min(m_position + 1, m_text.size()));
    // Only a quote ends the comment, so it may hold tags of its own.
    const std::string_view comment = takeUntil(find(m_quote, m_position));
    if (!take("\"")) {
        return false;
    }
    m_tag.comment = comment;
    // For <serial=AB comment="Hi"> the target is AB. If anything stands between the quote and the
    // ">", the target stays empty and the rest of the tag is skipped, but the comment counts and
    // the tag is not broken.
    if (take(">")) {
        m_tag.target = code;
    } else {
        m_position = std::min(find(m_close, m_position) + 1, m_text.size());
    }
    return true;
}

// <character_id=ITEM,ITEM>
bool RichTextReader::readCharacters() {
    const std::string_view items = takeUntil(find(m_close, m_position));
    const bool hasIllustrations = m_tag.kind == RichTextTag::IMMERSIVE_CHARACTER;
    // The limit counts the items as written. In "0,7,8,9,10,11" the 0 is dropped and the 11 is not
    // looked at, which leaves four characters.
    for (const std::string_view item : split(items, ',', kMostCharacters)) {
        const RichTextTag::Character character = readCharacter(item, hasIllustrations);
        if (character.id > 0) {
            m_tag.characters.push_back(character);
        }
    }
    // A tag without a usable character is still complete. The parser then adds no row for it.
    return take(">");
}
