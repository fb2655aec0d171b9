/*
 * Puts the player's choices about an alliance into popups: joining, withdrawing a request,
 * leaving, dissolving and editing the texts. The first four fill in an AskDialogue with the
 * questions, the request to send and what follows, and open it on the given screen. Editing goes
 * through a TextEditPopupLayer instead, with one callback that checks the texts and one that saves
 * them. State that several callbacks need, such as the outcome of a join or the position of a
 * switch, lives in a shared_ptr, since the function that made it may have returned long before the
 * player answers.
 */
#include "scenes/social/AllianceDialogues.h"

#include <memory>

#include "data/social/UserAllianceDataManager.h"
#include "framework/core/TextFormat.h"
#include "scenes/social/AllianceRow.h"
#include "text/TaggedName.h"
#include "text/alliance_top.h"
#include "text/common.h"
#include "ui/popup/Popup.h"
#include "ui/popup/TextEditPopupLayer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/social/AskDialogue.h"
#include "ui/widgets/RZPopupWindow.h"
#include "ui/widgets/TwoButtonRow.h"

namespace text = rzresource::alliance_top;
using AllianceRequests::Joined;
using Texts = TextEditPopupLayer::Texts;

namespace {

// The scale changes how the row is drawn but not the content size it reports, so a holder of the
// scaled size stands in for it in the popup's layout. At 0.9 a row 100 wide would take up 90. Its
// anchor is the lower left corner, so that it fills the holder exactly.
void addRow(RZPopupWindow& popup, const AllianceLine& alliance, bool isRequested) {
    constexpr float kScale = 0.9f;
    engine::Node* holder = engine::Node::create();
    holder->setContentSize({AllianceRow::SIZE.width * kScale, AllianceRow::SIZE.height * kScale});
    AllianceRow* row = AllianceRow::create(alliance, isRequested);
    row->setScale(kScale);
    row->setAnchorPoint({0, 0});
    holder->addChild(row);
    popup.addItem(holder);
}

// Two questions, since nobody takes that back.
void askToEnd(RZNormalScene& screen, const std::string& name, const std::string& title,
              const std::string& first, const std::string& second, const std::string& button,
              const std::string& done, void (*request)(RZHttpAgent&, AsyncCallback)) {
    // Both questions carry the same title, and the name goes into each of them and into the
    // closing message. The screen is captured by reference and must therefore outlive the
    // dialogue.
    AskDialogue{.questions = {{title, {withName(first, name)}}, {title, {withName(second, name)}}},
                .request = request,
                .done = withName(done, name),
                .doneTitle = title,
                .then = [&screen](ASYNC_RESULT) { screen.goHome(); },
                .yes = button,
                .no = text::CLOSE}
        .open(screen);
}

}  // namespace

// With an older request the dialogue shows two rows, the old alliance above and the new one below;
// otherwise just the new one. The callbacks copy both alliances, so the caller's references need
// not last until the answer.
void AllianceDialogues::askToJoin(RZNormalScene& screen, const AllianceLine& alliance,
                                  const std::optional<AllianceLine>& requested,
                                  std::function<void(Joined)> done, std::function<void()> refused) {
    // Shared by the rows, the closing text and the final callback. It starts as No, which stands
    // for "nothing sent yet" while the question is open.
    const auto joined = std::make_shared<Joined>(Joined::No);
    std::vector<std::string> lines{text::REQUEST_CONFIRM_DESCRIPTION};
    if (alliance.isOpenToAll) {
        lines.push_back(text::REQUEST_CONFIRM_DESCRIPTION_IF_AUTO_APPROVAL);
    }
    const bool isExchange = requested.has_value();
    if (isExchange) {
        // Replaces the lines instead of adding to them, so the note on automatic approval is
        // dropped in an exchange, even if the new alliance is open to all.
        lines = {text::OVERWRITE_REQUEST_DESCRIPTION};
    }
    // The marks follow *joined at the moment a row is built. Before the answer the old alliance is
    // marked as requested and the new one isn't; after Asked it is the other way round; after Yes
    // neither is marked.
    const auto addNew = [alliance, joined](RZPopupWindow& popup) {
        addRow(popup, alliance, *joined == Joined::Asked);
    };
    // Dereferences the optional, so it may only be used when isExchange is true. The choice of
    // addDetails and addBelow below sees to that.
    const auto addOld = [requested, joined](RZPopupWindow& popup) {
        addRow(popup, *requested, *joined == Joined::No);
    };
    // Only an immediate acceptance has its own text. Any other outcome reads as a request that was
    // sent.
    const auto describe = [joined, isExchange]() -> std::string {
        if (*joined == Joined::Yes) {
            return isExchange ? text::OVERWRITE_ACCEPTED_ALLIANCE : text::ACCEPTED_ALLIANCE;
        }
        return isExchange ? text::OVERWRITE_REQUESTED_ALLIANCE : text::REQUESTED_ALLIANCE;
    };
    AskDialogue{.questions = {{"", lines}},
                .addDetails = isExchange ? std::function<void(RZPopupWindow&)>(addOld) : addNew,
                .addBelow = isExchange ? std::function<void(RZPopupWindow&)>(addNew) : nullptr,
                .request =
                    [joined, id = alliance.data.id](RZHttpAgent& agent, AsyncCallback end) {
                        // The outcome has to be stored before end() is called, because the rows,
                        // describe and the final callback all read it from there.
                        AllianceRequests::join(
                            id, agent,
                            [joined, end](RZHttpAgent& same, ASYNC_RESULT result, Joined how) {
                                *joined = how;
                                end(same, result);
                            });
                    },
                .describe = describe,
                .hasDetailsWhenDone = true,
                .then = [joined, done](ASYNC_RESULT) { done(*joined); },
                .refused = std::move(refused),
                .width = 303,
                .yes = text::REQUEST,
                .no = text::CLOSE}
        .open(screen);
}

// The row keeps its mark as long as the request stands. The shared flag starts as true and turns
// false only on success, so a row built after a failed withdrawal still shows the request.
void AllianceDialogues::askToWithdraw(RZNormalScene& screen, const AllianceLine& alliance,
                                      std::function<void(ASYNC_RESULT)> done,
                                      std::function<void()> refused) {
    const auto isRequested = std::make_shared<bool>(true);
    AskDialogue{.questions = {{"", {text::REQUEST_CANCEL_DESCRIPTION}}},
                .addDetails = [alliance, isRequested](
                                  RZPopupWindow& popup) { addRow(popup, alliance, *isRequested); },
                .request =
                    [isRequested](RZHttpAgent& agent, AsyncCallback end) {
                        // The flag is set before end() passes the result on, so that whatever is
                        // drawn next already sees it.
                        AllianceRequests::withdraw(
                            agent, [isRequested, end](RZHttpAgent& same, ASYNC_RESULT result) {
                                *isRequested = result != ASYNC_RESULT_SUCCESS;
                                end(same, result);
                            });
                    },
                .done = text::CANCELED_REQUEST_ALLIANCE,
                .hasDetailsWhenDone = true,
                .then = std::move(done),
                .refused = std::move(refused),
                .width = 303,
                .yes = text::CANCEL,
                .no = text::CLOSE}
        .open(screen);
}

// The alliance's name is all that is used of the line; the rest of the course, up to the home
// screen, is the same as for dissolving.
void AllianceDialogues::askToLeave(RZNormalScene& screen, const AllianceLine& alliance) {
    askToEnd(screen, alliance.data.name, text::LEAVE_TITLE, text::LEAVE_CONFIRM_MESSAGE,
             text::LEAVE_FINAL_CONFIRM_MESSAGE, text::EXECUTE_LEAVE_BUTTON,
             text::LEAVE_DONE_MESSAGE, AllianceRequests::leave);
}

void AllianceDialogues::askToDissolve(RZNormalScene& screen, const AllianceLine& alliance) {
    askToEnd(screen, alliance.data.name, text::BREAKUP_TITLE, text::BREAKUP_CONFIRM_MESSAGE,
             text::BREAKUP_FINAL_CONFIRM_MESSAGE, text::EXECUTE_BREAKUP_BUTTON,
             text::BREAKUP_DONE_MESSAGE, AllianceRequests::dissolve);
}

// Either tells how long the player must wait or opens the editor, never both. "changed" is called
// once the save is reported, without the new texts, so the caller has to get them by itself.
void AllianceDialogues::edit(RZNormalScene& screen, const Alliance& alliance,
                             std::function<void()> changed) {
    // An empty optional means that a change is allowed now. A value of 0 is still a wait: it shows
    // the text for less than a minute, while 5 is put into the minute format as "5".
    if (const auto minutes = AllianceRequests::getMinutesToChange()) {
        const std::string left =
            *minutes < 1 ? std::string(rzresource::common::LESS_THAN_1_MINUTE)
                         : formatText(rzresource::common::MINUTE.get(), std::to_string(*minutes));
        screen.popups().show(
            {.rows = {8, std::string(text::DISALLOWED_SETTING_EDIT_DESCRIPTION) + left},
             .buttons = {{text::CLOSE}}});
        return;
    }
    // The switch isn't one of the text boxes, so its position is kept here. createSwitch may be
    // called again for a fixed version, which then shows what the player chose and not the
    // alliance's old setting.
    const auto isOpen = std::make_shared<bool>(alliance.line.isOpenToAll);
    const auto createSwitch = [isOpen](int priority, bool isEditable) -> engine::Node* {
        return TwoButtonRow::createOnOff(text::SETTING_AUTO_APPROVAL, *isOpen,
                                         [isOpen](bool isOn) { *isOpen = isOn; },
                                         {.width = 256,
                                          .priority = priority,
                                          .pattern = FontCodes::FONT_PATTERN_12,
                                          .isFixed = !isEditable});
    };
    // The indices follow the order of the boxes below: 0 is the name, 1 the description, 2 the
    // message. Whoever reorders the boxes must change verify and save too. The switch isn't part
    // of this check.
    const auto verify = [](const Texts& texts, RZHttpAgent& agent, AsyncCallback done) {
        UserAllianceDataManager::verifyAlliance(
            agent, {{"name", texts[0]}, {"description", texts[1]}, {"message", texts[2]}}, done);
    };
    // Reads the switch when saving, not when the popup is built, so the last position counts.
    const auto save = [isOpen](const Texts& texts, RZHttpAgent& agent, AsyncCallback done) {
        AllianceRequests::change({texts[0], texts[1], texts[2], *isOpen}, agent, done);
    };
    screen.popups().add(TextEditPopupLayer::create(
        {.title = text::SETTING_ALLIANCE,
         .saveLabel = text::CONFIRM,
         .closeLabel = text::CLOSE,
         .remainingFormat = text::EDITBOX_REMAIN_SIZE_FORMAT,
         .note = text::SETTING_EDIT_DESCRIPTION,
         .confirmLabel = text::SAVE,
         .confirmNote = text::EDIT_CONFIRM_DESCRIPTION,
         .doneNote = text::EDIT_COMPLETE_DESCRIPTION,
         .createDetails = createSwitch,
         .boxes = {{.text = alliance.line.data.name,
                    .placeholder = text::EDIT_NAME_PLACE_HOLDER,
                    .maxLength = 10},
                   {.text = alliance.line.description,
                    .placeholder = text::EDIT_DESCRIPTION_PLACE_HOLDER,
                    .maxLength = 20,
                    .height = 48},
                   {.text = alliance.message,
                    .placeholder = text::EDIT_MESSAGE_PLACE_HOLDER,
                    .maxLength = 60,
                    .height = 82,
                    .isMandatory = false}},
         .verify = verify,
         .save = save,
         .saved = [changed = std::move(changed)](const Texts&) { changed(); }},
        TouchPriority::POPUP));
}
