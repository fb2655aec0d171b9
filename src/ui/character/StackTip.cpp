/*
 * Shows a help picture the first time a player owns a stackable character with a quantity above
 * one; otherwise it goes straight on to the callback.
 */
#include "ui/character/StackTip.h"

#include <algorithm>

#include "data/character/CharacterBox.h"
#include "data/character/CharacterDataLite.h"
#include "db/models/user/ShownFlags.h"
#include "ui/layout/common.h"
#include "ui/popup/HelpTopics.h"
#include "ui/scene/RZNormalScene.h"

void explainStacks(RZNormalScene& screen, const std::function<void()>& then) {
    const bool hasStack = std::ranges::any_of(CharacterBox::all(), [](const auto& character) {
        return character->canOverlap() && character->quantity > 1;
    });
    if (!hasStack || ShownFlags::isShowedSkillBookTip()) {
        then();
        return;
    }
    // Set before the picture opens, so a tip cut short counts as seen.
    ShownFlags::updateShowedSkillBookTipFlag(true);
    constexpr int kHeight = 240;
    showHelpPictures(screen, {rzlayout::common::POPUP_SKILLBOOK_TIP.getFilename()}, kHeight, then);
}
