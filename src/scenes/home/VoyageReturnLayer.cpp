/*
 * Asks in an overlay of the footer whether to return to the board game. Yes leaves for it, no
 * closes the overlay.
 */
#include "scenes/home/VoyageReturnLayer.h"

#include "data/boardgame/BoardAreas.h"
#include "data/boardgame/BoardRecord.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "ui/frame/FooterMenu.h"
#include "ui/popup/Popup.h"

FooterOverlay* VoyageReturnLayer::create(FooterMenu& footer) {
    return engine::make<VoyageReturnLayer>(footer);
}

bool VoyageReturnLayer::init(FooterMenu& footer) {
    if (!FooterPanel::init(FOOTER_OVERLAY_INTERRUPTION, footer)) {
        return false;
    }
    // Wraps the action of a button so that it sounds and runs only while isStanding() holds; a tap
    // at another time does nothing and stays silent.
    const Popup::Closing whileStanding = [this](std::function<void()> action) {
        return [this, action = std::move(action)] {
            if (isStanding()) {
                SoundManager::playTapSE();
                action();
            }
        };
    };
    const Popup question{.title = rzresource::common::INTERRUPTION_MES,
                         .rows = {RZPopupWindow::MARGIN, PopupRow::scrolled(getQuestion())},
                         .buttons = {Popup::yes([this] { leave(WayOut::BoardGame); }),
                                     Popup::no([this] { getFooter().getOverlays().close(); })}};
    addChild(question.create(BUTTON_PRIORITY, whileStanding));
    return true;
}

std::string VoyageReturnLayer::getQuestion() {
    std::string question;
    // A known area gives its name, its second name if that isn't empty, a blank line and then the
    // question. An unknown one leaves the question alone.
    if (const auto area = BoardAreas::find(BoardRecord::getInstance().play().mapGameId)) {
        question = area->row.name.value() + "\n";
        if (const std::string more = area->row.subName; !more.empty()) {
            question += more + "\n";
        }
        question += "\n";
    }
    return question + rzresource::common::INTERRUPTION_ASK.get();
}
