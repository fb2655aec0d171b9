/*
 * Builds the popup for a reward or something unlocked from a RewardPopupContent, by overriding the
 * hooks of RZAchievementPopupLayer. The overrides read m_content to choose frame, banner, plate,
 * lines and button; the frame, its place and the button fall back on the base when left unset.
 * Places are counted from the screen's top and converted before use. Some overrides also steer the
 * sequence: they skip the banner, fade a list in, or report that the button is there.
 */
#include "ui/reward/RewardPopupLayer.h"

#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using engine::Point;
using engine::Sprite;

namespace {

// The area's name has to lie above the banner, and both above plate and lines.
enum ZOrder { Z_PLATE = 2, Z_LINES = 3, Z_BANNER = 100, Z_AREA = 101 };

constexpr int kLineWidth = 260;

RZSlideText* createLine(const std::string& text, int width, int height,
                        FontCodes::FONT_PATTERN pattern) {
    RZSlideText* line =
        RZSlideText::create(text, {.width = width, .height = height, .pattern = pattern});
    // Anchored in the middle, so the places given for texts are their centres.
    line->setAnchorPoint({0.5f, 0.5f});
    line->startInnerScheduler();
    return line;
}

// Anything but New becomes the Get ribbon, so the caller has to keep None out. If the player can't
// be made, the plate goes without.
void addRibbon(Sprite* plate, RewardPopupContent::Ribbon ribbon) {
    constexpr Point kFromMiddle{-98, 39};
    const bool isNew = ribbon == RewardPopupContent::Ribbon::New;
    RZSSPlayer* player = RZSSPlayer::create(
        isNew ? "worldmap_reward_new_anim.ssd" : "worldmap_reward_get_anim.ssd", 0);
    if (player) {
        player->setPosition(UtilityForKorvel::getNodeCenter(plate->getContentSize()) + kFromMiddle);
        plate->addChild(player, 2);
    }
}

}  // namespace

RewardPopupLayer* RewardPopupLayer::create(const RewardPopupContent& content) {
    return engine::make<RewardPopupLayer>(content);
}

bool RewardPopupLayer::init(const RewardPopupContent& content) {
    // Set before the base's init, which may already call overrides that read it.
    m_content = content;
    m_titleRaise = content.titleRaise;
    m_okRaise = content.buttonRaise;
    if (!RZAchievementPopupLayer::init()) {
        return false;
    }
    // No name, or a player that can't be made, leaves the light out without failing init.
    if (RZSSPlayer* const light =
            content.titleLight.empty() ? nullptr : RZSSPlayer::create(content.titleLight, 0)) {
        addInPlace(light, {160, 60}, 0);
    }
    return true;
}

void RewardPopupLayer::showPopup(engine::IntervalAction* then) {
    if (!m_content.titlePicture.empty()) {
        addInPlace(UtilityForLayout::safeCreateForCCSprite(m_content.titlePicture), {160, 92},
                   Z_BANNER);
    }
    RZAchievementPopupLayer::showPopup(then);
}

void RewardPopupLayer::addInPlace(Node* node, const Point& place, int zOrder) {
    // convertToGL turns the height round, as GL counts from the bottom; convertToNodeSpace then
    // makes the point relative to this layer, which a child's position needs.
    node->setPosition(convertToNodeSpace(UtilityForKorvel::convertToGL(place)));
    addChild(node, zOrder);
}

std::string RewardPopupLayer::getPopupFrameFileName() const {
    return m_content.frame.empty() ? RZAchievementPopupLayer::getPopupFrameFileName()
                                   : m_content.frame;
}

Point RewardPopupLayer::getPopupFramePlace() const {
    const float height = m_content.heights.frame;
    return height > 0 ? UtilityForKorvel::convertToGL({160, height})
                      : RZAchievementPopupLayer::getPopupFramePlace();
}

Node* RewardPopupLayer::getShowCongrats() {
    // The text wins over the picture: banner has a default name, so both are often set.
    const bool hasText = !m_content.bannerText.empty();
    Sprite* banner = UtilityForLayout::safeCreateForCCSprite(hasText ? "mission_pop_ttl_bg.png"
                                                                     : m_content.banner);
    if (hasText) {
        const engine::Size& size = banner->getContentSize();
        RZSlideText* text = createLine(m_content.bannerText, static_cast<int>(size.width) - 8,
                                       static_cast<int>(size.height), FontCodes::FONT_PATTERN_12);
        text->setPosition(UtilityForKorvel::getNodeCenter(size));
        banner->addChild(text);
    }
    addInPlace(banner, {160, 145}, Z_BANNER);
    return banner;
}

void RewardPopupLayer::showCongrats() {
    // With neither, the sequence goes straight on to the plate, and getShowCongrats isn't asked to
    // load a picture without a name.
    if (m_content.banner.empty() && m_content.bannerText.empty()) {
        showRewardPlate();
    } else {
        RZAchievementPopupLayer::showCongrats();
    }
}

Node* RewardPopupLayer::getRewardPlate() {
    // Without a plate file an empty sprite still carries the picture and gives the fade in
    // showRewardPlate a node to work on.
    Sprite* plate = m_content.plate.empty()
                        ? Sprite::create()
                        : UtilityForLayout::safeCreateForCCSprite(m_content.plate);
    addInPlace(plate, {160, m_content.heights.plate}, Z_PLATE);
    // Both the function and the node it returns may be missing, and then there is no ribbon
    // either. The picture's own position serves as an offset: (0, 10) ends up 10 above the plate's
    // middle.
    if (Node* picture = m_content.picture ? m_content.picture() : nullptr) {
        picture->setPosition(picture->getPosition() +
                             UtilityForKorvel::getNodeCenter(plate->getContentSize()));
        plate->addChild(picture, 1);
        if (m_content.ribbon != RewardPopupContent::Ribbon::None) {
            addRibbon(plate, m_content.ribbon);
        }
    }
    return plate;
}

// A list, which has neither plate nor lines, doesn't spin in.
void RewardPopupLayer::showRewardPlate() {
    constexpr float kAppearTime = 0.2f;
    if (!m_content.plate.empty() || !m_content.lines.empty()) {
        RZAchievementPopupLayer::showRewardPlate();
        return;
    }
    // The base's version is bypassed here, so the callback itself has to play the sound and go on
    // to the description.
    UIAnimation::fadeInAll(getRewardPlate(), engine::Call::create([this] {
                               playBoundSE();
                               showGetDescription();
                           }),
                           kAppearTime);
}

RZMenuItemSprite* RewardPopupLayer::createOkButton() {
    RZMenuItemSprite* const button =
        m_content.button ? UtilityForLayout::createRZMenuItemSpriteFromRZLayout(*m_content.button)
                         : RZAchievementPopupLayer::createOkButton();
    // Applies to a button of either origin; 0 leaves it where it was created.
    if (const float height = m_content.heights.button; height > 0) {
        button->setPosition(UtilityForKorvel::convertToGL({160, height}));
    }
    return button;
}

Node* RewardPopupLayer::addLine(size_t index) {
    static constexpr float kThree[] = {305, 322, 340};
    constexpr float kBetweenTwo = 20;
    const bool isThere = index < m_content.lines.size();
    // A missing line becomes an empty text, so the description hooks still return a node.
    RZSlideText* line = createLine(isThere ? m_content.lines[index] : std::string(), kLineWidth, 60,
                                   FontCodes::FONT_PATTERN_16_B);
    // With the default firstLine, two lines stand at 310 and 330. Three take the fixed heights and
    // ignore firstLine. The hooks pass 0 to 2, which keeps the index inside kThree.
    const float height = m_content.lines.size() > 2
                             ? kThree[index]
                             : m_content.heights.firstLine + (index > 0 ? kBetweenTwo : 0);
    addInPlace(line, {160, height}, Z_LINES);
    return line;
}

void RewardPopupLayer::showAreaClear() {
    if (!m_content.areaName.empty()) {
        addInPlace(createLine(m_content.areaName, kLineWidth, 20, FontCodes::FONT_PATTERN_16),
                   {160, 120}, Z_AREA);
    }
}

void RewardPopupLayer::showOkButton() {
    RZAchievementPopupLayer::showOkButton();
    if (m_content.shown) {
        m_content.shown();
    }
}
