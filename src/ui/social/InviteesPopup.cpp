/*
 * Fetches the state of the player's invitations and shows it in a popup: a banner, the places
 * still free, two ways to invite, then the invitees by state. InviteesPopup::open asks the server
 * and hands the answer to show, which makes all rows before createList, since the list's height
 * depends on theirs. An invitation within the game closes the popup and opens it anew with a fresh
 * answer, while a cheer swaps just its own button. The caller's callback is handed on through such
 * a reopening and runs at the OK button or when the fetch fails.
 */
#include "ui/social/InviteesPopup.h"

#include <memory>

#include "data/social/Invitations.h"
#include "engine/ProgressTimer.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "framework/platform/RZShare.h"
#include "framework/ui/list/WNListView.h"
#include "sound/SoundManager.h"
#include "text/PlayerTexts.h"
#include "text/invitation.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/invitation.h"
#include "ui/popup/HelpTopics.h"
#include "ui/popup/Popup.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/social/InvitationLink.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/ListButtons.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::invitation;
using namespace rzlayout::invitation;
using engine::Node;
using engine::Sprite;
using Overview = Invitations::Overview;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

constexpr int kPriority = ScreenPopups::BUTTON_PRIORITY;

// A button in the middle of a row of the list.
Node* asButton(const char* file, bool isEnabled, std::function<void()> tap) {
    // The holder takes the size of what it carries, since createList adds up the rows' heights
    // from getContentSize. A button that is off is a bare picture and its tap is dropped, so an
    // empty function may be passed with it.
    Node* holder = Node::create();
    if (!isEnabled) {
        Sprite* picture = safeCreateForCCSprite(file);
        holder->setContentSize(picture->getContentSize());
        picture->setAnchorPoint({0, 0});
        holder->addChild(picture);
        return holder;
    }
    auto* item = RZMenuItemSprite::createWithFileName(file);
    item->enableTapAnimation();
    item->setCallback([tap = std::move(tap)] {
        SoundManager::playTapSE();
        tap();
    });
    const engine::Size size = item->getContentSize();
    holder->setContentSize(size);
    item->setPosition({size.width / 2, size.height / 2});
    holder->addChild(packageListButtons({item}, kPriority - 1));
    return holder;
}

// Opens the share window at most once in two seconds, so a double tap doesn't open it twice. The
// pause is in microseconds: a tap at 10.0 s sets next to 12.0 s, one at 11.5 s returns early and
// one at 12.0 s goes through. Being static, next outlives the popup, so reopening it doesn't
// shorten the pause.
void share(const std::string& code) {
    constexpr int64_t kPause = 2'000'000;
    static int64_t next = 0;
    const int64_t now = Clock::wallMicroseconds();
    if (now < next) {
        return;
    }
    next = now + kPause;
    RZShare::getInstance()->openShareWindow(formatText(text::SHARE_TEXT.get(), code).c_str(),
                                            createInvitationLink(code).c_str());
}

Node* createCaption(const std::string& words) {
    Sprite* plate = safeCreateForCCSprite("common_wmpc_title_Important_Information.png");
    RZLabelTTF* label = RZLabelTTF::createNormalFont(words, FontCodes::FONT_PATTERN_10);
    label->setPosition({plate->getContentSize().width / 2, plate->getContentSize().height / 2});
    plate->addChild(label);
    return plate;
}

Sprite* createInvitee(const Invitee& invitee) {
    constexpr float kScale = 0.8f;
    // True for Busy and Done alike: whoever is past Invited gets the other plate, the number and
    // the gauge.
    const bool isBusy = invitee.state != Invitee::State::Invited;
    Sprite* row = safeCreateForCCSprite(isBusy ? "friendmission_base_user.png"
                                               : "friendmission_base_user_invitation.png");
    const engine::Size size = row->getContentSize();
    RZCharacterIconSprite* icon =
        invitee.characterId > 0
            ? RZCharacterIconSprite::create(
                  UtilityForCharacter::getCharacterIconFilename(invitee.characterId))
            : UtilityForCharacter::createBlankNormalCharacterIconSprite();
    if (icon) {
        icon->setScale(kScale);
        // The content size is the unscaled one, so the scale is worked in: an icon 60 wide gets x
        // = 60 * 0.8 / 2 + 1 = 25.
        icon->setPosition({icon->getContentSize().width * kScale / 2 + 1, size.height / 2 + 1});
        row->addChild(icon);
    }
    auto look = OneLineText::Look::of(TEXT_INVITATION_NAME);
    look.isPlain = true;
    RZSlideText* name = RZSlideText::create(invitee.nickname, look);
    name->setPosition(TEXT_INVITATION_NAME.getRect().origin());
    name->startInnerScheduler();
    row->addChild(name);
    // Anchor 0 lets the words begin at the place and anchor 1 lets them end there, so the last
    // play grows to the right and the rank to the left.
    const auto addLabel = [row](const std::string& words, const engine::Point& place,
                                float anchor) {
        RZLabelTTF* label = RZLabelTTF::createNormalFont(words, FontCodes::FONT_PATTERN_9);
        label->setAnchorPoint({anchor, 0.5f});
        label->setPosition(place);
        row->addChild(label);
    };
    addLabel(formatText(text::LAST_PLAY_FORMAT.get(),
                        timeAgoText(Clock::wallSeconds() - invitee.lastPlay)),
             TEXT_INVITATION_LAST_PLAY.getRect().origin(), 0);
    addLabel(formatText(text::RANK_FORMAT.get(), invitee.level),
             TEXT_INVITATION_RANK.getRect().origin(), 1);
    if (!isBusy) {
        return row;
    }
    RZLabelAtlas* number = RZLabelAtlas::create(std::to_string(invitee.progress),
                                                RZLabelAtlas::FONT_TYPE_HEADER_NUMBER_S);
    number->setAnchorPoint({1, 0.5f});
    number->setPosition({124, 12});
    row->addChild(number);
    engine::ProgressTimer* gauge =
        UtilityForLayout::createProgressTimerFromRZLayout(PROGRESS_GAUGE);
    // Keeps the gauge between empty and full: -5 gives 0 and 130 gives 100.
    gauge->setPercentage(static_cast<float>(std::clamp(invitee.progress, 0, 100)));
    row->addChild(gauge);
    if (invitee.progress == 100) {
        Sprite* stamp = safeCreateForCCSprite("friendmission_clear_stamp_user.png");
        stamp->setPosition({size.width / 2, size.height / 2});
        row->addChild(stamp, 1);
    }
    return row;
}

// Each invitee can be cheered once.
void addCheer(RZNormalScene& screen, Sprite& row, const Invitee& invitee) {
    static constexpr engine::Point kPlace{220, 40};
    // Shared by the copies of put, because the one kept for the server's answer must find the
    // button that the first call placed. It is a plain pointer, as the row holds the button, and
    // null until that first call.
    const auto holder = std::make_shared<Node*>(nullptr);
    const auto put = [&row, holder](Node* button) {
        if (*holder) {
            (*holder)->removeFromParent();
        }
        button->setAnchorPoint({0.5f, 0.5f});
        button->setPosition(kPlace);
        row.addChild(button, 2);
        *holder = button;
    };
    // The id is copied because the invitee belongs to the overview, which show only borrows and
    // which may be gone by the time of the tap. Only a success brings the disabled button; after a
    // failure the old one stays and can be tapped again.
    const auto cheer = [&screen, put, id = invitee.userId] {
        const auto request = [id](RZHttpAgent& agent, auto done) {
            Invitations::getInstance().cheer(id, agent, done);
        };
        askServer(&screen, request, [put](ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_SUCCESS) {
                put(asButton("friendmission_btn_cheer_disable.png", false, {}));
            }
        });
    };
    put(asButton(invitee.canBeCheered ? "friendmission_btn_cheer.png"
                                      : "friendmission_btn_cheer_disable.png",
                 invitee.canBeCheered, cheer));
}

void showHelp(RZNormalScene& screen) {
    constexpr int kHeight = 360;
    showHelpPictures(
        screen,
        {"friendmission_help_01.png", "friendmission_help_02.png", "friendmission_help_03.png"},
        kHeight);
}

Node* createLimit(int freePlaces) {
    Sprite* plate = safeCreateForCCSprite("friendmission_base_invitation_limit.png");
    RZTextArea* words = RZTextArea::createTextArea(
        formatText(text::INVITATION_LIMIT_FORMAT.get(), freePlaces), plate->getContentSize(),
        {.alignment = FontCodes::FONT_ALIGNMENT_CENTER,
         .verticalAlignment = FontCodes::FONT_VERTICAL_ALIGNMENT_CENTER});
    words->setPosition({plate->getContentSize().width / 2, plate->getContentSize().height / 2});
    plate->addChild(words);
    return plate;
}

// As high as its rows, as far as there is room.
Node* createList(const std::vector<Node*>& rows) {
    constexpr engine::Size kMost{260, 320};
    constexpr float kGap = 4;
    // Starts one gap below zero, because n rows have n - 1 gaps between them: rows of 50 and 70
    // give -4 + 54 + 74 = 124, which is 50 + 4 + 70.
    float height = -kGap;
    for (const Node* row : rows) {
        height += row->getContentSize().height + kGap;
    }
    auto* list =
        lussetApp::ui::WNListView::createVertical({kMost.width, std::min(height, kMost.height)});
    list->setSpaces({.row = kGap});
    list->setTouchPriority(kPriority);
    for (Node* row : rows) {
        list->addItem(row);
    }
    return list;
}

// With the button for help beside it.
void addTitle(RZNormalScene& screen, RZPopupWindow& popup) {
    auto* help = RZMenuItemSprite::createWithFileName("common_help_btn_simple.png");
    help->enableTapAnimation();
    help->setCallback([&screen] {
        SoundManager::playTapSE();
        showHelp(screen);
    });
    // The height is read when the popup runs this function, not when show is called: 400 gives y =
    // 418.
    help->setPosition({262, static_cast<float>(popup.getHeight()) + 18});
    popup.addItem(safeCreateForCCSprite("friendmission_title_invitation.png"));
    popup.addChild(UtilityForLayout::packageCommonButton(help, kPriority - 1), 1);
}

void show(RZNormalScene& screen, const Overview& overview, const std::function<void()>& closed) {
    // The new popup opens from the callback of close, so that the old one is gone first. closed is
    // passed on and not called, since the player stays in this dialogue. After a failure the popup
    // remains as it was.
    const auto invite = [&screen, closed] {
        askServer(&screen, Invitations::inviteInGame, [&screen, closed](ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_SUCCESS) {
                screen.popups().close([&screen, closed] { InviteesPopup::open(screen, closed); });
            }
        });
    };
    const bool hasPlace = overview.freePlaces > 0;
    std::vector<Node*> rows{safeCreateForCCSprite("friendmission_invitation_banner.png"),
                            createLimit(overview.freePlaces)};
    // The code is copied, as overview is only a reference and the tap comes later.
    rows.push_back(asButton(
        hasPlace ? "friendmission_btn_invitation.png" : "friendmission_btn_invitation_disable.png",
        hasPlace, [code = overview.code] { share(code); }));
    rows.push_back(asButton(hasPlace ? "friendmission_btn_invitation_ingame.png"
                                     : "friendmission_btn_invitation_ingame_disable.png",
                            hasPlace, invite));
    const std::pair<Invitee::State, const rzresource::StringResource&> groups[] = {
        {Invitee::State::Invited, text::WAIT_MISSION_USER_TITLE},
        {Invitee::State::Busy, text::NOW_MISSION_USER_TITLE},
        {Invitee::State::Done, text::DONE_MISSION_USER_TITLE},
    };
    // Goes through the invitees once for each group, from the back of the vector, so the last one
    // stands first in his group. The caption is made at the first match, where exchange returns
    // false; later it returns true. A group without invitees thus has no caption. Invited, Busy,
    // Invited in the vector become caption, third, first, caption, second.
    for (const auto& [state, caption] : groups) {
        bool hasCaption = false;
        for (auto invitee = overview.invitees.rbegin(); invitee != overview.invitees.rend();
             ++invitee) {
            if (invitee->state != state) {
                continue;
            }
            if (!std::exchange(hasCaption, true)) {
                rows.push_back(createCaption(caption));
            }
            Sprite* row = createInvitee(*invitee);
            if (state == Invitee::State::Busy) {
                addCheer(screen, *row, *invitee);
            }
            rows.push_back(row);
        }
    }
    constexpr int kGap = RZPopupWindow::MARGIN / 2;
    screen.popups().show(
        {.rows = {kGap, [&screen](RZPopupWindow& popup) { addTitle(screen, popup); }, kGap,
                  createList(rows), kGap},
         .buttons = {Popup::ok(closed)}});
}

}  // namespace

// closed must hold a function: a failed fetch calls it at once, and calling an empty std::function
// throws. The caller thus goes on even when there was no popup to close.
void InviteesPopup::open(RZNormalScene& screen, std::function<void()> closed) {
    const auto request = [](RZHttpAgent& agent, auto done) {
        Invitations::getInstance().fetch(agent, done);
    };
    askServer(&screen, request, [&screen, closed](ASYNC_RESULT result, const Overview& overview) {
        result == ASYNC_RESULT_SUCCESS ? show(screen, overview, closed) : closed();
    });
}
