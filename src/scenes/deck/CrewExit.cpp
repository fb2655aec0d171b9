/*
 * Asks the kind whether something keeps the player, shows a popup if so, and otherwise saves the
 * crews before the player goes on.
 */
#include "scenes/deck/CrewExit.h"

#include "scenes/deck/CrewSaving.h"
#include "scenes/deck/CrewVisit.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/scene/RZNormalScene.h"

void CrewExit::leave(std::function<void()> go, bool isConfirmed) const {
    // The popup and the save may call back after this object is gone, so their closures hold a
    // copy.
    const CrewExit self = *this;
    const auto refusal =
        visit.kind->findRefusal ? visit.kind->findRefusal(visit, page, isConfirmed) : std::nullopt;
    if (refusal) {
        if (show) {
            show(refusal->page);
        }
        const auto close = screen.popups().closing(backToCrews);
        // Confirming runs the whole check again, so a second refusal can still stop him.
        const auto goOn =
            screen.popups().closing([self, go = std::move(go)] { self.leave(go, true); });
        screen.popups().show(refusal->createPopup(close, goOn, backToCrews != nullptr), close);
        return;
    }
    const auto request = [self](RZHttpAgent& agent, AsyncCallback done) {
        self.visit.kind->save(self.page, agent, std::move(done));
    };
    saving.ask(screen, request, std::move(go));
}

void CrewExit::leaveFor(RZSceneBase* next) const {
    // Keeps the next screen alive through popup and save.
    const auto kept = engine::Ref<RZSceneBase>::adopt(next);
    screen.getCommonMenu()->getFooter().getOverlays().close();
    leave([&screen = screen, kept] {
        kept->retain();
        screen.topScene(kept);
    });
}
