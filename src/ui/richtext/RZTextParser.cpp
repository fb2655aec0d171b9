/*
 * Turns a marked-up text into one node and a list of the pieces in it that can be tapped. parse
 * strips the hidden sections, then read takes tokens from a RichTextReader and hands characters,
 * breaks and tags on to a RichTextRows, which gathers them row by row. Tags change the colour, add
 * an icon within the row or add a row of pictures, and a serial tag sends its comment through read
 * once more into the same rows. The node is built only at the end, when the rows are complete, and
 * getParsedNode, getWidth and getHeight have their results only then.
 */
#include "ui/richtext/RZTextParser.h"

#include "engine/Sprite.h"
#include "framework/core/Log.h"
#include "text/RZLanguage.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/richtext/JumpTarget.h"
#include "ui/richtext/RichTextReader.h"
#include "ui/richtext/RichTextRows.h"
#include "ui/util/UtilityForCharacter.h"

using engine::Node;
using engine::Size;
using engine::Sprite;

namespace {

// Ties a kind of tag to the picture it shows and to the kind of object that a tap on it finds.
struct TagPicture {
    RichTextTag::Kind kind;
    // Null when the tag names its own.
    const char* file;
    TextAreaImageObject::Kind object;
};

// Kinds that are missing here get no tappable picture from addImageObject. Colours, icons, plain
// images and characters are handled by readTag before it comes to that.
constexpr TagPicture kPictures[] = {
    {RichTextTag::SCENE, nullptr, TextAreaImageObject::SCENE},
    {RichTextTag::URL, nullptr, TextAreaImageObject::URL},
    {RichTextTag::SERIAL, "common_message_select_gift_button.png", TextAreaImageObject::SERIAL},
    {RichTextTag::GASHA_PROBABILITY, "gasha_rate_btn.png", TextAreaImageObject::GASHA_RATE},
    {RichTextTag::AREA_MAP, "common_banner_push_adventure.png", TextAreaImageObject::JUMP},
    {RichTextTag::UNLOCK_AREA_MAP, "common_banner_push_openadventure.png",
     TextAreaImageObject::JUMP},
    {RichTextTag::GASHA, "common_banner_push_gasha.png", TextAreaImageObject::JUMP},
    {RichTextTag::SALE, "common_banner_push_shop.png", TextAreaImageObject::JUMP},
    {RichTextTag::EXCHANGE, "common_banner_push_exchange.png", TextAreaImageObject::JUMP},
    {RichTextTag::RUN_GAME, "common_banner_push_rungame.png", TextAreaImageObject::JUMP},
    {RichTextTag::VINCLA_DECK_EDIT, "vinclabattle_btn_deckedit_info.png",
     TextAreaImageObject::JUMP},
    {RichTextTag::TWITTER, "common_banner_push_twitter.png", TextAreaImageObject::TWITTER},
    {RichTextTag::FACEBOOK, "common_banner_push_facebook.png", TextAreaImageObject::FACEBOOK},
    {RichTextTag::NAVER_CAFE, "common_banner_push_navercafe.png", TextAreaImageObject::NAVER_CAFE},
};

const TagPicture* pictureOf(RichTextTag::Kind kind) {
    const auto* found = std::find_if(std::begin(kPictures), std::end(kPictures),
                                     [kind](const TagPicture& p) { return p.kind == kind; });
    return found == std::end(kPictures) ? nullptr : found;
}

// Gives null for a file that can't be loaded. The callers then drop the tag and go on with the
// text.
Sprite* createPicture(const std::string& file) {
    Sprite* sprite = Sprite::create(file);
    if (!sprite) {
        logMessage(LogLevel::Warning, "RZTextParser", "%s isn't there", file.c_str());
    }
    return sprite;
}

// These tags begin below what stands before them. The others' pictures come above the text of their
// line.
bool beginsBelow(RichTextTag::Kind kind) {
    switch (kind) {
    case RichTextTag::IMAGE:
    case RichTextTag::SCENE:
    case RichTextTag::URL:
    case RichTextTag::SERIAL: return true;
    default: return false;
    }
}

// Removes the marks, and what stands between them if it is hidden. A mark without its partner does
// not reach beyond itself.
std::string withoutMarks(std::string_view text, bool hidesSections) {
    // From "a<hidden>b</hidden>c" comes "ac" when sections are hidden and "abc" when they are not.
    constexpr std::string_view kOpen = "<hidden>";
    constexpr std::string_view kClose = "</hidden>";
    std::string result;
    size_t close = 0;
    for (size_t open; (open = text.find(kOpen)) != std::string_view::npos;) {
        result += text.substr(0, open);
        text.remove_prefix(open + kOpen.size());
        close = text.find(kClose);
        if (close == std::string_view::npos) {
            // Without a closing mark, only the opening one is dropped: "a<hidden>b" gives "ab",
            // even when sections are hidden.
            break;
        }
        if (!hidesSections) {
            result += text.substr(0, close);
        }
        text.remove_prefix(close + kClose.size());
    }
    return result += text;
}

}  // namespace

// Shared by all parsers and looked at only while parsing. Texts that are already built stay as
// they are until they are parsed again.
bool RZTextParser::s_hidesSections = false;

AUTO_LINE_BREAK_TYPE RZTextParser::getCurrentLanguageAutoLineBreakType() {
    switch (RZLanguage::getCurrentLanguage()) {
    case RZLanguage::LANGUAGE_ENGLISH:
    case RZLanguage::LANGUAGE_FRENCH: return AUTO_LINE_BREAK_WORDS;
    case RZLanguage::LANGUAGE_KOREAN: return AUTO_LINE_BREAK_FILL;
    default: return AUTO_LINE_BREAK_CHARACTERS;
    }
}

// Cuts by bytes, which fits identifiers of plain ASCII only. With 25 to a line, 60 characters
// become lines of 25, 25 and 10. The break goes before each line but the first, so 50 characters
// give two lines and no empty third one.
void RZTextParser::deviceIDnewLine(std::string& text) {
    const bool isJapanese = RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_JAPANESE;
    const size_t length = isJapanese ? 38 : 25;
    std::string lines;
    for (size_t start = 0; start < text.size(); start += length) {
        lines += (start > 0 ? "\n" : "") + text.substr(start, length);
    }
    text = lines;
}

void RZTextParser::parse(std::string_view text, AUTO_LINE_BREAK_TYPE breakType) {
    // Capitals and the "www" of players are wider than the half that they would count.
    const bool isCounted = breakType < AUTO_LINE_BREAK_WORDS;
    // Only the two rules that count characters are replaced for plain texts. Breaking by words or
    // by full rows measures the width anyway and is kept.
    RichTextRows rows(m_style, m_style.isPlain && isCounted ? AUTO_LINE_BREAK_FILL : breakType);
    m_imageObjects.clear();
    // The string made here lives until read returns, so the views that the reader takes from it
    // hold for as long as tags are handled.
    read(m_style.isPlain ? std::string(text) : withoutMarks(text, s_hidesSections), rows);
    // Also fills in the width and height of the finished text.
    m_node = rows.build(m_width, m_height);
}

// Runs for the whole text and, from addComment, for the comment of a serial tag, with a reader of
// its own but the same rows. It goes no deeper than that: a comment ends at the first quote, so it
// can't hold another serial tag with a quoted comment.
void RZTextParser::read(std::string_view text, RichTextRows& rows) {
    RichTextReader reader(text, m_style.isPlain);
    for (RichTextReader::Token token; (token = reader.next()) != RichTextReader::Token::End;) {
        switch (token) {
        case RichTextReader::Token::Character: rows.addCharacter(reader.character()); break;
        case RichTextReader::Token::LineBreak: rows.breakLine(); break;
        default: readTag(reader.tag(), rows);
        }
    }
    // Closes the last row. After a comment this makes the button start below it.
    rows.endRow();
}

void RZTextParser::readTag(const RichTextTag& tag, RichTextRows& rows) {
    if (beginsBelow(tag.kind)) {
        // The row must be closed before anything of the tag is added, or its picture would come
        // above the text that precedes it.
        rows.endRow();
    }
    switch (tag.kind) {
    case RichTextTag::COLOR: rows.setColor(tag.color); break;
    case RichTextTag::ICON: addIcon(tag, rows); break;
    case RichTextTag::IMAGE:
        if (Sprite* image = createPicture(std::string(tag.imageFile))) {
            rows.addRow(image, m_style.imageAlignment);
        }
        break;
    case RichTextTag::CHARACTER:
    case RichTextTag::IMMERSIVE_CHARACTER: addCharacters(tag, rows); break;
    case RichTextTag::SERIAL:
        addComment(tag, rows);
        // The reader leaves the target empty when something other than the closing bracket follows
        // the comment. Then the comment is shown without a button.
        if (!tag.target.empty()) {
            addImageObject(tag, rows);
        }
        break;
    default: addImageObject(tag, rows);
    }
}

// Scales the picture to the height of the font and keeps its proportions. With a font size of 10,
// a picture 60 wide and 40 high gets a scale of 0.25 and takes up 15 by 10 in the row.
void RZTextParser::addIcon(const RichTextTag& tag, RichTextRows& rows) const {
    Sprite* image = createPicture(std::string(tag.imageFile));
    if (!image) {
        return;
    }
    const Size& size = image->getContentSize();
    const auto height = static_cast<float>(RZLabelTTF::getFontSizeWithPattern(m_style.fontType));
    // A picture without height keeps its size, as the division would have no meaning.
    const float scale = size.height > 0 ? height / size.height : 1;
    image->setScale(scale);
    image->setAnchorPoint({0, 0});
    // Scaling leaves the picture's own content size as it was. The node around it carries the size
    // that is really seen, for the row to measure.
    Node* icon = Node::create();
    icon->setContentSize({size.width * scale, height});
    icon->addChild(image);
    rows.addIcon(icon);
}

void RZTextParser::addComment(const RichTextTag& tag, RichTextRows& rows) {
    // The comment starts in the base colour and breaks by the language's rule, whatever the text
    // around it uses. Both settings are put back afterwards, so a colour tag inside the comment
    // does not tint what follows.
    const FONT_COLOR color = rows.getColor();
    const AUTO_LINE_BREAK_TYPE breakType = rows.getBreakType();
    rows.setColor(m_style.baseColor);
    rows.setBreakType(getCurrentLanguageAutoLineBreakType());
    read(tag.comment, rows);
    rows.setColor(color);
    rows.setBreakType(breakType);
}

void RZTextParser::addImageObject(const RichTextTag& tag, RichTextRows& rows) {
    const TagPicture* picture = pictureOf(tag.kind);
    // A tag whose goal is closed to the player leaves neither a picture nor an object. The text
    // around it is shown all the same.
    if (!picture || !isReachable(tag)) {
        return;
    }
    Sprite* image = createPicture(picture->file ? picture->file : std::string(tag.imageFile));
    if (!image) {
        return;
    }
    TextAreaImageObject object;
    object.kind = picture->object;
    object.node = image;
    // A tag without a target of its own passes on the text it begins with, such as "<sale=". The
    // two kinds below replace this with the name of a fixed scene.
    object.target = tag.target.empty() ? tag.head : tag.target;
    object.comment = tag.comment;
    object.areaId = tag.areaId;
    object.questId = tag.questId;
    object.eventId = tag.eventId;
    object.eventGroupId = tag.eventGroupId;
    object.gashaId = tag.gashaId;
    if (tag.kind == RichTextTag::SCENE) {
        object.target = "SteeringInformationScene";
    } else if (tag.kind == RichTextTag::GASHA_PROBABILITY) {
        object.target = "GashaRateMenuScene";
    }
    // Only a picture that was really made gets this far, so each object in the list has a node.
    m_imageObjects.push_back(std::move(object));

    const bool isBanner = picture->object == TextAreaImageObject::JUMP ||
                          picture->object == TextAreaImageObject::TWITTER ||
                          picture->object == TextAreaImageObject::FACEBOOK ||
                          picture->object == TextAreaImageObject::NAVER_CAFE;
    // Banners are centred whatever the style says. For the others the tag's own side comes first,
    // which the reader fills in for URL tags only, and then the style's alignment for images.
    rows.addRow(image, isBanner        ? FONT_ALIGNMENT_CENTER
                       : tag.alignment ? tag.alignment
                                       : m_style.imageAlignment);
}

// Adds the characters' icons side by side. Those whom nobody knows are left out.
void RZTextParser::addCharacters(const RichTextTag& tag, RichTextRows& rows) {
    constexpr size_t kMost = 5;
    constexpr float kScale = 0.8f;
    Node* const row = Node::create();
    for (const RichTextTag::Character& character : tag.characters) {
        const auto id = static_cast<int>(character.id);
        Node* const icon =
            tag.kind == RichTextTag::IMMERSIVE_CHARACTER
                ? UtilityForCharacter::createNormalImmersiveCharacterIconSpriteFromId(
                      id, {character.illustId})
                : UtilityForCharacter::createNormalCharacterIconSprite(id);
        // The limit counts the icons in the row, so a character without an icon takes no place
        // from the others.
        if (!icon || row->getChildrenCount() == kMost) {
            continue;
        }
        icon->setScale(kScale);
        icon->setAnchorPoint({});
        // The row's width so far is the next icon's left edge. For icons 100 wide at a scale of
        // 0.8, the first stands at 0, the second at 80, and the row is then 160 wide. The width
        // must be multiplied by the scale because the icon's content size does not include it.
        icon->setPosition({row->getContentSize().width, 0});
        const Size& size = icon->getContentSize();
        row->setContentSize({icon->getPositionX() + size.width * kScale, size.height * kScale});
        row->addChild(icon);
        TextAreaImageObject object;
        object.kind = TextAreaImageObject::CHARACTER;
        object.node = icon;
        object.characterId = character.id;
        object.limitBreak = character.limitBreak;
        object.illustId = character.illustId;
        object.effect = character.effect;
        m_imageObjects.push_back(std::move(object));
    }
    // If no icon could be made, no row is added and no gap appears in the text.
    if (row->getChildrenCount() > 0) {
        rows.addRow(row, FONT_ALIGNMENT_LEFT);
    }
}
