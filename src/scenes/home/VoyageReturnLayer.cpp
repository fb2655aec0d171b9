#include "scenes/home/VoyageReturnLayer.h"

#include "data/boardgame/BoardAreas.h"
#include "data/boardgame/BoardRecord.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "ui/frame/FooterMenu.h"
#include "ui/widgets/RZPopupWindow.h"

FooterOverlay* VoyageReturnLayer::create(FooterMenu& footer) {
    return engine::make<VoyageReturnLayer>(footer);
}

bool VoyageReturnLayer::init(FooterMenu& footer) {
    if (!FooterPanel::init(FOOTER_OVERLAY_INTERRUPTION, footer)) {
        return false;
    }
    const auto whileStanding = [this](std::function<void()> action) {
        return [this, action = std::move(action)] {
            if (isStanding()) {
                SoundManager::playTapSE();
                action();
            }
        };
    };
    RZPopupWindow* const window = RZPopupWindow::createMessagePopup(BUTTON_PRIORITY);
    window->addYesNoButton(whileStanding([this] { leave(WayOut::BoardGame); }),
                           whileStanding([this] { getFooter().getOverlays().close(); }));
    window->addHeight(RZPopupWindow::MARGIN);
    window->addScrollText(getQuestion());
    window->addHeight(RZPopupWindow::MARGIN);
    window->addTitle(rzresource::common::INTERRUPTION_MES);
    window->addHeight(RZPopupWindow::MARGIN);
    window->resizeHeight();
    addChild(window);
    return true;
}

std::string VoyageReturnLayer::getQuestion() {
    std::string question;
    if (const auto area = BoardAreas::find(BoardRecord::getInstance().play().mapGameId)) {
        question = area->row.name.value() + "\n";
        if (const std::string more = area->row.subName; !more.empty()) {
            question += more + "\n";
        }
        question += "\n";
    }
    return question + rzresource::common::INTERRUPTION_ASK.get();
}
