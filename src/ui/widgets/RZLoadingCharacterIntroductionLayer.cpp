/*
 * Shows a random character with picture, name and description, and replaces it by timer or tap.
 * Both ways end in updateCharacterIntroduction, which picks an index, reads the master data,
 * rebuilds all children and fades them in. m_lastIndex carries the choice from one call to the
 * next, so that no character follows itself. The bonus position is a flag that placePicture
 * applies to the present picture and to each later one.
 */
#include "ui/widgets/RZLoadingCharacterIntroductionLayer.h"

#include <array>
#include <cstdlib>

#include "data/character/CharacterDataFactory.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/RZLanguage.h"
#include "ui/animation/UIAnimation.h"
#include "ui/layout/initialize.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/scroll/RZVerticalSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TouchPriority.h"

using namespace rzlayout::initialize;

namespace {

constexpr int kTouchPriority = TouchPriority::POPUP;

// By the number of their pictures.
constexpr std::array kCharacters{
    13701, 14122, 14202, 13452, 13408, 13414, 13969, 13970, 14011, 14012, 13777, 13717, 13775,
    14153, 13964, 13965, 13606, 13813, 13814, 13815, 13816, 13817, 13822, 13825, 13826, 13780,
    13771, 14066, 13776, 13652, 13769, 13768, 13770, 13827, 14219, 14056, 13966, 12210, 13974};

// A text to read through before the next one comes.
float interval() {
    // Also the time between two scheduled changes, in every language but Japanese the longer one.
    return RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_JAPANESE ? 6 : 10;
}

// Any but the last one.
size_t pickAnother(size_t last) {
    // Steps 1 to 38 places onward in the ring of 39, so it never lands on the last index again.
    // From 38, a random 0 gives 39 % 39 = 0 and a random 37 gives 76 % 39 = 37.
    return (last + 1 + arc4random_uniform(kCharacters.size() - 1)) % kCharacters.size();
}

}  // namespace

RZLoadingCharacterIntroductionLayer* RZLoadingCharacterIntroductionLayer::create() {
    return engine::make<RZLoadingCharacterIntroductionLayer>();
}

bool RZLoadingCharacterIntroductionLayer::init() {
    if (!Layer::init()) {
        return false;
    }
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchPriority(kTouchPriority);
    setTouchEnabled(true);
    // Shows the first character at once instead of after the first interval.
    updateCharacterIntroduction(0);
    schedule(&RZLoadingCharacterIntroductionLayer::updateCharacterIntroduction, interval());
    return true;
}

void RZLoadingCharacterIntroductionLayer::stop() {
    // Only the timer ends: touches stay enabled, and a tap starts it again.
    unschedule(&RZLoadingCharacterIntroductionLayer::updateCharacterIntroduction);
}

void RZLoadingCharacterIntroductionLayer::setBonusPositionCharactor() {
    m_hasBonusPosition = true;
    placePicture();
}

void RZLoadingCharacterIntroductionLayer::placePicture() {
    constexpr engine::Point kBonusOffset{0, -18};
    constexpr float kBonusScale = 0.8f;
    // The flag may be set before there is a picture; the next update then applies it.
    if (m_picture) {
        m_picture->setPosition(CHARACTER_SD.getPoint() +
                               (m_hasBonusPosition ? kBonusOffset : engine::Point()));
        m_picture->setScale(m_hasBonusPosition ? kBonusScale : 1);
    }
}

bool RZLoadingCharacterIntroductionLayer::ccTouchBegan(engine::Touch*) {
    // Starting the timer afresh gives the tapped-in character its full time, not the rest of the
    // previous one's.
    stop();
    updateCharacterIntroduction(0);
    schedule(&RZLoadingCharacterIntroductionLayer::updateCharacterIntroduction, interval());
    return true;
}

void RZLoadingCharacterIntroductionLayer::updateCharacterIntroduction(float) {
    m_lastIndex = pickAnother(m_lastIndex);
    const auto character =
        CharacterDataFactory::createCharacterDataFromMasterData(kCharacters[m_lastIndex]);
    // Returning before anything is removed keeps the previous character on the screen, and the
    // timer tries again with another one.
    if (!character) {
        // The master data may come with the very download.
        return;
    }
    removeAllChildren();
    // Numbered by the index and not by the character: index 3 loads "dl_ld03.png". Changing the
    // order of kCharacters would pair characters with the wrong pictures. The assignment also
    // replaces the pointer to the child just removed.
    m_picture = engine::Sprite::create(formatText("dl_ld%02d.png", m_lastIndex));
    if (m_picture) {
        addChild(m_picture);
        placePicture();
    }
    const auto addName = [this](const std::string& text, const rzlayout::Layout& layout) {
        RZSlideText* name = RZSlideText::create(text, layout);
        name->setLabelCenter();
        name->startInnerScheduler();
        addChild(name);
    };
    if (character->subName.empty()) {
        addName(character->name, CHARACTER_NAME_ONELINE_LABEL);
    } else {
        addName(character->name, CHARACTER_MAIN_NAME);
        addName(character->subName, CHARACTER_SUB_NAME);
    }
    auto* description =
        RZVerticalSlideAlignmentText::create(character->description, CHARACTER_DESCRIPTION);
    description->startInnerScheduler();
    addChild(description);
    // Has to follow the last addChild, so that every new child starts the fade from invisible.
    UtilityForKorvel::setOpacityRecursive(this, 0);
    UIAnimation::fadeInAll(this, nullptr, 0.5f);
}
