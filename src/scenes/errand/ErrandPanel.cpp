/*
 * Builds a panel node: a base picture with a three by three grid of tappable parts centred on it.
 * A part is cut from the full "before" or "after" picture, so neighbouring parts join without a
 * seam while done and undone errands mix freely. The caller gets the finished node, with the menu
 * already inside, and hears of taps by place number.
 */
#include "scenes/errand/ErrandPanel.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/ListButtons.h"
#include "ui/widgets/RZMenuItemSprite.h"

namespace {

constexpr int kSide = 3;

}  // namespace

engine::Node* createErrandPanel(const std::string& before, const std::string& after,
                                const std::vector<int>& openPlaces, int touchPriority,
                                const std::function<void(int place)>& tapped) {
    engine::Node* panel = UtilityForLayout::safeCreateForCCSprite("tobbleman_panel_base.png");
    std::vector<engine::MenuItem*> parts;
    // Places count from 1, so one is taken off before the remainder gives the column and the
    // division gives the row: place 6 is column 2, row 1.
    for (int place = 1; place <= kSide * kSide; ++place) {
        const bool isOpen = std::ranges::find(openPlaces, place) != openPlaces.end();
        engine::Sprite* part = UtilityForLayout::safeCreateForCCSprite(isOpen ? after : before);
        const engine::Size whole = part->getContentSize();
        const auto column = static_cast<float>((place - 1) % kSide);
        const auto row = static_cast<float>((place - 1) / kSide);
        const engine::Size size{whole.width / kSide, whole.height / kSide};
        part->setTextureRect({column * size.width, row * size.height, size.width, size.height});
        auto* item = RZMenuItemSprite::create(part);
        // The function and the number are copied, because the tap comes long after this call has
        // returned.
        item->setCallback([tapped, place] { tapped(place); });
        item->setAnchorPoint({});
        // The cut above counts rows from the top but positions count from the bottom, so the row
        // is turned round: row 0 lies two part heights up, row 2 at zero.
        item->setPosition({(panel->getContentSize().width - whole.width) / 2 + column * size.width,
                           (panel->getContentSize().height - whole.height) / 2 +
                               (static_cast<float>(kSide) - 1 - row) * size.height});
        parts.push_back(item);
    }
    panel->addChild(packageListButtons(parts, touchPriority));
    return panel;
}
