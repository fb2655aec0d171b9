/*
 * Takes a new alliance from the text form to its celebration. createAllianceCreationPopup returns
 * a holder node with the form in it; the form gets verify to check the texts, save to send them,
 * and saved to put a Celebration into the same holder. The caller's callback runs when the player
 * leaves the celebration, not when the alliance is saved.
 */
#include "scenes/home/AllianceCreation.h"

#include "data/social/UserAllianceDataManager.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "text/alliance_top.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/mypage.h"
#include "ui/popup/TextEditPopupLayer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using Texts = TextEditPopupLayer::Texts;

namespace {

// The flag of the new alliance goes up; then a button leads on.
class Celebration : public RZTouchStopLayer {
public:
    using RZTouchStopLayer::init;
    bool init(std::function<void()> done, int priority) {
        if (!RZTouchStopLayer::init()) {
            return false;
        }
        m_done = std::move(done);
        setTouchPriority(priority);
        setKeyEnabled(true);
        addBlackLayer();
        RZSSPlayer* flag = RZSSPlayer::create("piratesalliance_open.ssd", 1);
        const engine::Point middle = UtilityForKorvel::getGameWindowCenter();
        if (flag) {
            flag->setPosition(middle);
            addChild(flag, 1);
        }
        constexpr const char* kButtonShown = "piratesalliance_open_button_in";
        const auto addButton = [this, flag, middle, priority](Node*) {
            LTSSPartState place;
            // The animation has a part that marks the button's place, read only when the button is
            // due.
            if (flag) {
                flag->getPartState(place, "home_pirates_alliance_window_btn");
            }
            RZMenuItemSprite* button =
                RZMenuItemSprite::create(UtilityForLayout::safeCreateForCCSprite(
                    rzlayout::mypage::ALLIANCE_INTRODUCTION_CLOSE_BUTTON.getFilename()));
            button->setPosition(middle + engine::Point{place.x, place.y});
            button->enableTapAnimation();
            button->setCallback([this] { end(); });
            // One less than the layer's own priority, so the button gets its touches ahead of the
            // layer that stops them.
            addChild(UtilityForLayout::packageCommonButton(button, priority - 1), 2);
            m_isOver = true;
        };
        // The button waits for its tag in the animation. Without the animation or the tag it comes
        // at once, as the player would otherwise have no way out.
        if (flag && flag->getFrameNoOfTag(kButtonShown) >= 0) {
            flag->setCallbackWithTag(kButtonShown, addButton);
        } else {
            addButton(nullptr);
        }
        return true;
    }

    void keyBackClicked() override {
        // The key counts as used even before the button is there, so that it does nothing behind
        // this layer.
        BackKeyExecuteStatus::instance()->setIsDone(true);
        if (m_isOver) {
            end();
        }
    }

private:
    void end() {
        // Emptying m_done makes a second press or back key do nothing. The local copy also
        // outlives this layer, which removeFromParent may destroy before the call.
        if (const auto done = std::exchange(m_done, {})) {
            SoundManager::playTapSE();
            removeFromParent();
            done();
        }
    }

    std::function<void()> m_done;
    bool m_isOver = false;
};

}  // namespace

engine::Node* createAllianceCreationPopup(const std::function<void()>& formed, int priority) {
    using namespace rzresource::alliance_top;
    engine::Node* holder = engine::Node::create();
    // The texts come in the order of the boxes below: 0 is the name, 1 the description. save
    // relies on the same order.
    const auto verify = [](const Texts& texts, RZHttpAgent& agent, AsyncCallback done) {
        UserAllianceDataManager::verifyAlliance(
            agent, {{"name", texts[0]}, {"description", texts[1]}}, done);
    };
    const auto save = [](const Texts& texts, RZHttpAgent& agent, AsyncCallback done) {
        UserAllianceDataManager::getInstance().createAlliance(agent, texts[0], texts[1], done);
    };
    // formed is captured as a copy, since the caller's reference may be gone by the time the
    // alliance is saved.
    const auto celebrate = [holder, formed, priority](const Texts&) {
        holder->addChild(engine::make<Celebration>(formed, priority));
    };
    holder->addChild(TextEditPopupLayer::create(
        {.title = CREATE_ALLIANCE,
         .saveLabel = CONFIRM,
         .closeLabel = CLOSE,
         .remainingFormat = EDITBOX_REMAIN_SIZE_FORMAT,
         .note = EDIT_VERIFY_DESCRIPTION,
         .confirmLabel = ORGANIZATION,
         .confirmNote = CREATE_CONFIRM_DESCRIPTION,
         .boxes = {{.placeholder = EDIT_NAME_PLACE_HOLDER, .maxLength = 10},
                   {.placeholder = EDIT_DESCRIPTION_PLACE_HOLDER, .maxLength = 20, .height = 48}},
         .verify = verify,
         .save = save,
         .saved = celebrate},
        priority));
    return holder;
}
