/*
 * Turns a news entry into one framed column, choosing the layout by the entry's category and by
 * which of its fields are filled. The add methods each append a piece to an InfoColumn and leave
 * out what is empty, and a frame function then builds the column and puts the border around it.
 * Text areas are also remembered in m_texts, through which findLink later turns a touched place
 * into a link. Character cards get callbacks that point back to this object and its screen, so
 * both must outlive the cards.
 */
#include "scenes/news/NoticeCards.h"

#include <algorithm>

#include "data/character/CharacterDataFactory.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/news/SuperEvolutionCard.h"
#include "sound/SoundManager.h"
#include "text/misc_menu.h"
#include "ui/character/CharacterVisit.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/steering_information.h"
#include "ui/richtext/RZTextParser.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/ListButtons.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using engine::Sprite;

namespace {

// It counts twice in the frame's height: a column 100 high gets a frame of 118.
constexpr float kCap = 9;  // of the frame, above and below

Node* frame(InfoColumn& column) {
    return putOn(column.build(),
                 {"steeringInformation_bg_bace.png", {0, 20, 310, 14}, {0, 2 * kCap}});
}

// The finer frame in which characters are introduced.
Node* frameForCharacters(InfoColumn& column) {
    constexpr const char* kHead = "clce_bace_bg_01.png";
    const engine::Rect kSides{0, 15, NoticeCards::WIDTH, 1};
    Node* const content = column.build();
    Node* const head = UtilityForLayout::safeCreateForCCSprite(kHead);
    Node* const foot = UtilityForLayout::safeCreateForCCSprite("clce_bace_bg_03.png");
    const engine::Size size = content->getContentSize();
    const float below = foot->getContentSize().height;
    Node* framed = Node::create();
    // The parts are stacked from below: foot, then the content with the sides behind it, then the
    // head. With a foot of 10, content of 200 and a head of 20 the whole is 230 high, and the head
    // begins at 210.
    framed->setContentSize({size.width, size.height + below + head->getContentSize().height});
    const float middle = size.width / 2;
    // The sides are a strip one unit high out of the head's picture, stretched to the content's
    // size. They are added before the content and so lie behind it.
    auto* const sides = engine::NineSlice::create(kHead, kSides, kSides);
    sides->setContentSize(size);
    UtilityForKorvel::addChildAt(framed, sides, {middle, below}, {0.5f, 0});
    UtilityForKorvel::addChildAt(framed, foot, {middle, 0}, {0.5f, 0});
    UtilityForKorvel::addChildAt(framed, head, {middle, below + size.height}, {0.5f, 0});
    UtilityForKorvel::addChildAt(framed, content, {middle, below}, {0.5f, 0});
    return framed;
}

// The scale is a wish, limited by the page's width: at 1.2 a picture 200 wide is enlarged to 240,
// but one 300 wide gets only 310 / 300, and one 620 wide is halved. The result is null when no
// file is named or the sprite cannot be made, so callers must check it.
Node* createPicture(const std::string& file, float scale) {
    Sprite* picture = file.empty() ? nullptr : Sprite::create(file);
    if (picture) {
        picture->setScale(std::min(scale, NoticeCards::WIDTH / picture->getContentSize().width));
    }
    return picture;
}

void addPicture(InfoColumn& column, const std::string& file, float scale) {
    if (Node* picture = createPicture(file, scale)) {
        column.addNode(picture);
    }
}

}  // namespace

void NoticeCards::addTitle(InfoColumn& column, const std::string& title, const char* band) const {
    if (title.empty()) {
        return;
    }
    constexpr float kMargin = 33;
    Sprite* plate = UtilityForLayout::safeCreateForCCSprite(band);
    const engine::Size& size = plate->getContentSize();
    const rzlayout::Layout& look = rzlayout::steering_information::INFORMATION_TITLE;
    // The margin is kept on both sides, which leaves 310 - 66 = 244 for the title; a longer one
    // slides. The anchor at the left middle makes kMargin the place where the text begins.
    RZSlideText* text = RZSlideText::create(title, {.width = static_cast<int>(WIDTH - 2 * kMargin),
                                                    .height = static_cast<int>(size.height),
                                                    .pattern = look.getFontPattern()});
    text->setAnchorPoint({0, 0.5f});
    text->setPosition({kMargin, size.height / 2});
    text->startInnerScheduler();
    plate->addChild(text);
    column.addNode(plate);
}

void NoticeCards::addText(InfoColumn& column, const std::string& text, const NewsGround& ground) {
    if (text.empty()) {
        return;
    }
    // The text is kept here as well as put into the card, because findLink has to ask it for links
    // after the page is shown.
    m_texts.emplace_back(RZTextArea::createTextAreaAutoResizeHeight(
        text, m_look.textWidth,
        {.pattern = m_look.text.getFontPattern(),
         .alignment = m_look.text.getAlignment(),
         .breakType = RZTextParser::getCurrentLanguageAutoLineBreakType()}));
    column.addNode(putOn(m_texts.back(), ground));
}

// A part of a campaign: its number and title over the picture, and what it is about.
void NoticeCards::addStep(InfoColumn& column, const NoticeEntry::Step& step) {
    using namespace rzlayout::steering_information;
    // Without a picture there is nothing to lay the number and title on, so the title becomes a
    // plain line of the column and the number is dropped.
    Node* picture = createPicture(step.image, 1);
    if (!picture) {
        column.addText(step.title, FontCodes::FONT_PATTERN_16_B);
    } else {
        // Number and title keep their distance from the picture's top.
        const engine::Point corner = CAMPAIGN_INFORMATION_IMAGE.getLeftUpPoint();
        const float top = picture->getContentSize().height;
        const auto place = [&](Node* part, const engine::Point& where) {
            // Layout places are given for the page, but the parts become children of the picture,
            // whose origin is at its lower left. With a corner at {10, -20}, a part at {30, -50}
            // and a picture 120 high, the part lands at {20, 90}.
            part->setPosition({where.x - corner.x, top + where.y - corner.y});
            picture->addChild(part);
        };
        place(UtilityForLayout::safeCreateForCCSprite(
                  formatText("campaign_sequence_%02d.png", step.number)),
              CAMPAIGN_INFORMATION_SEQUENCE.getCenterPoint());
        RZSlideText* title = RZSlideText::create(step.title, CAMPAIGN_INFORMATION_DATE);
        title->startInnerScheduler();
        place(title, CAMPAIGN_INFORMATION_DATE.getPoint());
        column.addNode(picture);
    }
    addText(column, step.description);
}

// The checks run at the time of the tap, not when the card is made. A busy screen ignores the tap,
// and the sound is played only if the visit really opened.
std::function<void()> NoticeCards::opening(int64_t characterId) {
    return [this, id = static_cast<int>(characterId)] {
        if (!m_screen.isBusy() && CharacterVisit::highest().ofKind(id).open(m_screen)) {
            SoundManager::playTapSE();
        }
    };
}

// The card is a copy, so its callback and touch priority can be replaced without touching the
// caller's. If the card comes back null, the column simply goes on without it.
void NoticeCards::addCharacter(InfoColumn& column, CharacterCard card) {
    card.tapped = opening(card.characterId);
    card.touchPriority = TouchPriority::LIST;
    if (Node* shown = card.create()) {
        column.addNode(shown);
    }
}

// An entry with nothing but an image, and perhaps a title, is shown as that picture alone; the
// title appears only if the picture cannot be made. Otherwise an entry that yields a super
// evolution card gets the finer frame, and all the rest get title, pictures and text in the usual
// one. Campaigns skip the first two ways, even when their fields would fit.
Node* NoticeCards::create(const NoticeEntry& entry) {
    InfoColumn column(WIDTH);
    const bool isCampaign = entry.category == NoticeEntry::CATEGORY_CAMPAIGN;
    if (!isCampaign && entry.characterId == -1 && entry.description.empty() &&
        entry.steps.empty()) {
        Node* picture = createPicture(entry.image, 1);
        if (!picture || !entry.hasFrame) {
            if (picture) {
                column.addNode(picture);
            } else {
                addTitle(column, entry.title);
            }
            return column.build();
        }
        column.addNode(picture, 0);
        return frame(column);
    }
    Node* const character =
        isCampaign ? nullptr
                   : createSuperEvolutionCard(static_cast<int>(entry.characterId),
                                              opening(entry.characterId), TouchPriority::LIST);
    if (character) {
        addTitle(column, entry.title, "steeringInformation_bg_titlebace_02.png");
        column.addNode(character);
        addText(column, entry.description);
        return frameForCharacters(column);
    }
    addTitle(column, entry.title);
    // Outside campaigns the pictures of the steps take the place of the entry's own image, while a
    // campaign shows both. The look's scale applies only to that single image; campaigns and steps
    // use 1.
    if (isCampaign || entry.steps.empty()) {
        addPicture(column, entry.image, isCampaign ? 1 : m_look.pictureScale);
    }
    for (const NoticeEntry::Step& step : entry.steps) {
        if (isCampaign) {
            addStep(column, step);
        } else {
            addPicture(column, step.image, 1);
        }
    }
    addText(column, entry.description);
    return frame(column);
}

// The order in the column is reason, dividing line, icons, promotion. An id that the master data
// lack is passed over, so the row of icons may be shorter than the list of ids. The promotion gets
// a ground without file or margin.
void NoticeCards::addBoost(InfoColumn& column, const NoticeEntry::Boost& boost,
                           const std::string& text, const NewsGround& ground) {
    addText(column, text, ground);
    std::vector<Node*> icons;
    for (const int64_t id : boost.characterIds) {
        const auto character =
            CharacterDataFactory::createLiteCharacterDataFromMasterData(static_cast<int>(id));
        if (Node* icon = character ? RZCharacterIconSprite::create(*character) : nullptr) {
            constexpr float kScale = 0.85f;
            icon->setScale(kScale);
            icons.push_back(icon);
        }
    }
    column.addPicture("common_someturn_line.png");
    column.addIcons(icons);
    addText(column, boost.promotion, {});
}

Node* NoticeCards::createForBoardGame(const NoticeEntry& entry) {
    using namespace rzresource::misc_menu;
    constexpr float kBannerScale = 1;
    const NewsGround kText{"mapbattle_info_chara_bg.png", {1, 1, 7, 6}, {15, 12}};
    const NewsGround kBoost{"mapbattle_info_chara_bg2.png", {1, 1, 7, 7}, {15, 12}};
    InfoColumn column(WIDTH);
    addPicture(column, entry.image, kBannerScale);
    if (!entry.title.empty()) {
        column.addNode(RZLabelTTF::createNormalFont(entry.title, FontCodes::FONT_PATTERN_12));
    }
    addCharacter(column, {.characterId = entry.rewardCharacterId,
                          .ribbon = entry.isRewardSecret ? "mapbattle_info_title_03.png"
                                                         : "mapbattle_info_title_01.png",
                          .isSecret = entry.isRewardSecret,
                          .hasIcon = true});
    // A secret reward ends the page early: the crew button and the bonus characters are left out.
    // The note that more will follow is shown only together with a description.
    if (entry.isRewardSecret) {
        column.addPicture("mapbattle_info_title_04.png");
        if (!entry.description.empty()) {
            addText(column, entry.description, kText);
            addText(column, MAP_GAME_PRIOR_NOTICE_UPDATE, kText);
        }
        return frameForCharacters(column);
    }
    addText(column, entry.description, kText);
    if (m_editCrews) {
        column.addPicture("mapbattle_info_title_09.png");
        addText(column, MAP_GAME_DECK_EDIT_INFO, kText);
        RZMenuItemSprite* button = RZMenuItemSprite::createWithFileName(
            rzlayout::steering_information::MAPGAME_NEWS_BTN_DECKEDIT.getFilename());
        button->setCallback(m_editCrews);
        // With anchor and position at zero the button exactly fills the node made below, which has
        // the button's size. The column measures that node, so the button gets its full room.
        button->setAnchorPoint({});
        button->setPosition({});
        Node* place = Node::create();
        place->setContentSize(button->getContentSize());
        place->addChild(packageListButtons({button}, TouchPriority::LIST));
        column.addNode(place);
    }
    if (!entry.boosts.empty()) {
        column.addPicture("mapbattle_info_title_02.png");
    }
    for (const NoticeEntry::Boost& boost : entry.boosts) {
        addBoost(column, boost, boost.description, kBoost);
    }
    return frameForCharacters(column);
}

// Texts that are not on the running scene are skipped, as their places on the screen mean nothing.
// The first text with a link at the point wins, in the order in which the texts were added.
const TextAreaImageObject* NoticeCards::findLink(const engine::Point& inWorld) const {
    for (const engine::Ref<RZTextArea>& text : m_texts) {
        const auto* const link = text->isRunning() ? text->findImageObject(inWorld) : nullptr;
        if (link) {
            return link;
        }
    }
    return nullptr;
}
