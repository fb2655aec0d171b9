/*
 * Builds the contents of a popup in which the player picks up to three purposes and exactly one
 * scope for a new room. Taps change m_purposes and m_scope at once and recolour the buttons to
 * match. The popup's button for creating reads both when it is pressed and passes them to the
 * caller's function.
 */
#include "scenes/coop/NewRoomPopup.h"

#include <algorithm>

#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/multi_quest_event_room_select.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/popup/Popup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;

namespace text = rzresource::multi_quest_event_room_select;

namespace {

// Counts the pictures as well: their file names run from 1 to this number, as do the values handed
// to the caller.
constexpr size_t kPurposes = 7;
constexpr size_t kScopes = 5;
constexpr size_t kMostPurposes = 3;
constexpr engine::Size kSize{260, 262};
constexpr engine::Color3 kChosen{255, 255, 255};
constexpr engine::Color3 kOther{128, 128, 128};

// The colour goes to the children too, since the label of a scope is a sprite of its own on the
// button and would otherwise stay bright.
void showChosen(RZCommonButton* button, bool isChosen) {
    UtilityForKorvel::setColorRecursive(button, isChosen ? kChosen : kOther);
}

}  // namespace

bool NewRoomPopup::init() {
    setContentSize(kSize);
    engine::ColorLayer* ground = engine::ColorLayer::create({0, 0, 0, 255});
    ground->setContentSize(kSize);
    addChild(ground);
    const auto addButton = [this](const std::string& picture, const engine::Point& place,
                                  std::function<void()> action) {
        RZCommonButton* button =
            RZCommonButton::createImageButton(picture, RZCommonButton::BUTTON_MEDIUM);
        button->setPosition(place);
        button->setTapGuardEnabled(false);
        button->setCallback(action);
        addChild(UtilityForLayout::packageCommonButton(button, ScreenPopups::BUTTON_PRIORITY - 1),
                 1);
        return button;
    };
    addHeading(text::PURPOSE_STR, kSize.height - 14);
    // Three to a row. The division is done on whole numbers before the cast, so i = 4 gives column
    // 1 and row 1, at x = 50 + 80 = 130 and y = 262 - 42 - 28 = 192.
    for (size_t i = 0; i < kPurposes; ++i) {
        constexpr engine::Size kStep{80, 28};
        m_purposeButtons.push_back(
            addButton("fight_together_room_tag_" + std::to_string(i + 1) + ".png",
                      {50 + kStep.width * static_cast<float>(i % 3),
                       kSize.height - 42 - kStep.height * static_cast<float>(i / 3)},
                      [this, i] { tapPurpose(i); }));
        showChosen(m_purposeButtons.back(), false);
    }
    m_count = RZLabelTTF::createNormalFont("", RZLabelTTF::FONT_PATTERN_14);
    addChildAt(this, m_count, {kSize.width - 12, kSize.height - 98}, {1, 0.5f});
    addHeading(text::PUBLISH_SCOPE_STR, kSize.height - 130);
    // Two to a row: i = 3 stands at x = 70 + 121 = 191 and y = 262 - 162 - 33 = 67. The sound is
    // played here and not in tapScope, because init calls that as well and should stay silent.
    for (size_t i = 0; i < kScopes; ++i) {
        constexpr engine::Size kStep{121, 33};
        RZCommonButton* button =
            addButton("fight_together_btn_share_range.png",
                      {70 + kStep.width * static_cast<float>(i % 2),
                       kSize.height - 162 - kStep.height * static_cast<float>(i / 2)},
                      [this, i] {
                          SoundManager::playTapSE();
                          tapScope(i);
                      });
        const engine::Size& size = button->getContentSize();
        addChildAt(button,
                   safeCreateForCCSprite("fight_together_text_share_range_" +
                                         std::to_string(i + 1) + ".png"),
                   {size.width / 2, size.height / 2});
        m_scopeButtons.push_back(button);
    }
    // Has to follow the loop, as tapScope recolours all the scope buttons by index. It makes the
    // first scope the one chosen from the start.
    tapScope(0);
    m_count->setString(formatText("%d/%d", 0, static_cast<int>(kMostPurposes)));
    return Node::init();
}

void NewRoomPopup::addHeading(const std::string& title, float y) {
    engine::Sprite* plate = safeCreateForCCSprite("common_list_header.png");
    addChildAt(this, plate, {kSize.width / 2, y});
    const engine::Size& size = plate->getContentSize();
    addChildAt(plate, RZLabelTTF::createNormalFont(title, RZLabelTTF::FONT_PATTERN_14),
               {size.width / 2, size.height / 2});
}

// A second tap takes the purpose back. With {1, 4, 2} chosen, a tap on index 3 erases 4 and leaves
// {1, 2} in their order.
void NewRoomPopup::tapPurpose(size_t index) {
    const auto purpose = static_cast<int64_t>(index + 1);
    const bool wasChosen = std::erase(m_purposes, purpose) > 0;
    // A fourth purpose is refused without sound or change. Erasing comes before this test, so a
    // chosen one can still be taken back when three are set.
    if (!wasChosen && m_purposes.size() == kMostPurposes) {
        return;
    }
    SoundManager::playTapSE();
    if (!wasChosen) {
        m_purposes.push_back(purpose);
    }
    showChosen(m_purposeButtons[index], !wasChosen);
    m_count->setString(
        formatText("%d/%d", static_cast<int>(m_purposes.size()), static_cast<int>(kMostPurposes)));
}

// Scopes count from 1 for the caller but from 0 among the buttons. One is always chosen, since a
// tap on the chosen scope leaves it so.
void NewRoomPopup::tapScope(size_t index) {
    m_scope = static_cast<int>(index) + 1;
    for (size_t i = 0; i < kScopes; ++i) {
        showChosen(m_scopeButtons[i], i == index);
    }
}

void NewRoomPopup::show(RZNormalScene& screen, const Make& make) {
    auto* const choice = engine::make<NewRoomPopup>();
    // Reads the choice when the button is pressed, not now. The list of purposes may be empty
    // then, as nothing here demands one. The caller's function is copied, because the reference
    // may be gone by that time.
    const auto create = [choice, make] { make(choice->m_scope, choice->m_purposes); };
    screen.popups().show({.title = text::CREATE_ROOM,
                          .isTitleOnBand = true,
                          .rows = {8, choice, 8},
                          .buttons = {{.label = text::CREATE_STR, .then = create, .stays = true},
                                      {.label = rzresource::common::CANCEL_STR, .isBack = true}}});
}
