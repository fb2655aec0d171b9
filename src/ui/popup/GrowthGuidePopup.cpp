/*
 * Builds a popup that asks a yes/no question about one kind of growth and shows a matching
 * picture. The guide picks both from a table, and either answer plays the tap sound before its
 * function runs.
 */
#include "ui/popup/GrowthGuidePopup.h"

#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/reinforce_result.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzresource::reinforce_result;

RZPopupWindow* createGrowthGuidePopup(GrowthGuide guide, const std::function<void()>& yes,
                                      const std::function<void()>& no, int priority) {
    // Indexed by the number of the guide, so the rows must keep the order of the GrowthGuide
    // values: number 2 takes the limit break text with picture 03.
    static constexpr struct {
        const rzresource::StringResource& question;
        const char* picture;
    } guides[] = {{GUIDE_EVOLUTION, "characterdetail_conducting_wire_01.png"},
                  {GUIDE_EVOLUTION, "characterdetail_conducting_wire_02.png"},
                  {GUIDE_LIMIT_BREAK, "characterdetail_conducting_wire_03.png"},
                  {GUIDE_LEVEL_REINFORCE, "characterdetail_conducting_wire_04.png"}};
    const auto& [question, picture] = guides[static_cast<size_t>(guide)];
    // Holds a copy of the function, since the button may be tapped long after this call has
    // returned; an empty one leaves just the sound.
    const auto withSound = [](const std::function<void()>& answer) {
        return [answer] {
            SoundManager::playTapSE();
            if (answer) {
                answer();
            }
        };
    };
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    popup->addTwoButton(rzresource::common::NO_STR, withSound(no), rzresource::common::YES_STR,
                        withSound(yes));
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(question);
    popup->addHeight(RZPopupWindow::MARGIN);
    if (auto* sprite = engine::Sprite::create(picture)) {
        popup->addItem(sprite);
        popup->addHeight(RZPopupWindow::MARGIN);
    }
    popup->resizeHeight();
    return popup;
}
