/*
 * Asks the server for a player's profile and shows it in a window. The path is init(), ask(),
 * load() and show(), with the loading of the leader's picture before show() if there is a leader.
 * m_popup stays null until show(), and close() relies on that to tell whether there is a window to
 * animate. On the player's own profile, editComment() opens a TextEditPopupLayer, which hands the
 * saved text back to be shown.
 */
#include "ui/popup/UserProfileLayer.h"

#include <algorithm>

#include "data/character/CharacterDataDetail.h"
#include "data/character/VersusForms.h"
#include "data/social/UserAllianceDataManager.h"
#include "data/user/UserDataManager.h"
#include "engine/Actions.h"
#include "framework/json/JsonText.h"
#include "sound/SoundManager.h"
#include "text/user_profile.h"
#include "ui/animation/UIAnimation.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/user_profile.h"
#include "ui/popup/TextEditPopupLayer.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/TapAction.h"

using namespace rzlayout::user_profile;
namespace text = rzresource::user_profile;
using engine::Sprite;

namespace {

constexpr int kMaxComment = 40;

// The picture of a versus character shows both forms.
int pictureOf(const CharacterDataDetail& leader) {
    const auto whole = VersusForms::createWhole(leader);
    // Without a whole form, the leader's own id names the picture.
    return whole ? whole->characterId : leader.characterId;
}

}  // namespace

UserProfileLayer* UserProfileLayer::create(const std::string& friendCode, int priority,
                                           std::function<void()> closed) {
    return engine::make<UserProfileLayer>(friendCode, priority, std::move(closed));
}

bool UserProfileLayer::init(const std::string& friendCode, int priority,
                            std::function<void()> closed) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_friendCode = friendCode;
    m_priority = priority;
    m_closed = std::move(closed);
    setTouchPriority(priority);
    setKeyEnabled(true);
    addBlackLayer();
    // Until the answer comes, just the dark layer is there, and the back key is taken without
    // closing anything.
    ask();
    return true;
}

void UserProfileLayer::ask() {
    const auto request = [this](RZHttpAgent& agent, auto done) {
        UserDataManager::syncProfile(m_friendCode, agent, done);
    };
    // The result code is not looked at: whether a profile came decides. Without one, close() runs
    // with no window and still calls m_closed.
    askServer(this, request, [this](ASYNC_RESULT, const std::optional<UserProfileData>& profile) {
        profile ? load(*profile) : close();
    });
}

void UserProfileLayer::load(const UserProfileData& profile) {
    m_profile = profile;
    if (m_profile.profile.empty()) {
        // Replaces the text in m_profile itself, so both the window and the editor start from it.
        m_profile.profile = text::PROFILE_MESSAGE_PLACE_HOLDER;
    }
    // m_leaderId stays -1 here, and show() then leaves out the picture.
    if (!m_profile.character) {
        show();
        return;
    }
    m_leaderId = pictureOf(*m_profile.character);
    // show() is passed on as the callback, because addLeader() needs the character's picture to be
    // loaded.
    loadResources(this, m_resources, RESOURCE_CHARACTERS, {m_leaderId},
                  {this, &UserProfileLayer::show});
}

// ---- the popup ----------------------------------------------------------------------------------

void UserProfileLayer::show() {
    // All parts hang on this one node, so that the opening and closing animations move them
    // together. The background is at the default depth, the contents at 1 and the buttons at 2.
    m_popup = Node::create();
    addChild(m_popup, 1);
    m_popup->addChild(UtilityForLayout::createSpriteFromRZLayout(PROFILE_POPUP_BG));
    if (m_leaderId >= 0) {
        addLeader();
    }
    addNames();
    addFigures();
    m_popup->addChild(UtilityForLayout::createSpriteFromRZLayout(PROFILE_POPUP_MESSAGE_FRAME), 1);
    setComment(m_profile.profile);
    // The handler keeps a copy of the member pointer; the layout is used only during the call. The
    // buttons take m_priority - 2, which leaves m_priority - 3 for the editor that can open above
    // them.
    const auto addButton = [this](const rzlayout::Layout& layout, void (UserProfileLayer::*act)()) {
        m_popup->addChild(UtilityForLayout::createCCMenuFromRZLayout(
                              layout,
                              [this, act] {
                                  SoundManager::playTapSE();
                                  (this->*act)();
                              },
                              kNoTag, m_priority - 2),
                          2);
    };
    // A player's own profile is known by the friend code; on that of others the edit button is not
    // made.
    if (m_friendCode == UserDataManager::getInstance().createUserData().getFriendCode()) {
        addButton(PROFILE_POPUP_MESSAGE_EDIT, &UserProfileLayer::editComment);
    }
    addButton(PROFILE_POPUP_CLOSE, &UserProfileLayer::close);
    UIAnimation::showPopup(m_popup);
    // From here on the back key can close the window.
    m_isShown = true;
}

void UserProfileLayer::addLeader() {
    constexpr float kScale = 0.7375f;
    Sprite* leader = UtilityForLayout::safeCreateForCCSprite(
        UtilityForCharacter::getCharacterEntireFilename(m_leaderId));
    leader->setScale(kScale);
    leader->setPosition(PROFILE_POPUP_CHARACTER.getCenterPoint());
    m_popup->addChild(leader, 1);
}

void UserProfileLayer::addNames() {
    // With an achievement, the nickname uses the layout that goes with a second line; without one,
    // it uses the layout for a single line.
    const bool hasTitle = !m_profile.achievement.empty();
    const auto add = [this](const std::string& line, const rzlayout::Layout& layout, bool isPlain) {
        // isPlain is set for the nickname here, and likewise for the alliance name and the comment
        // further down, but not for the game's own wording.
        auto look = OneLineText::Look::of(layout);
        look.isPlain = isPlain;
        RZSlideText* slide = RZSlideText::create(line, look);
        slide->setPosition(layout.getPoint());
        m_popup->addChild(slide, 1);
        return slide;
    };
    const std::vector<RZSlideText*> lines{
        add(m_profile.nickname,
            hasTitle ? PROFILE_POPUP_USER_NAME : PROFILE_POPUP_USER_NAME_ONE_LINE, true),
        add(m_profile.achievement, PROFILE_POPUP_ACHIVEMENT, false)};
    RZSlideText::syncSequenceFrame(lines);
    for (RZSlideText* line : lines) {
        line->setLabelCenter();
        line->startInnerScheduler();
    }
}

void UserProfileLayer::addFigures() {
    constexpr float kWidth = 240;
    constexpr auto kFont = FontCodes::FONT_PATTERN_12;
    // The three rows stand 18 apart and are placed by their lower edge: level at 36, bounty at 18,
    // alliance at 0.
    Node* rows = Node::create();
    rows->setPosition(PROFILE_POPUP_INFO.getCenterPoint());
    m_popup->addChild(rows, 1);
    // Answers where the row's value begins.
    const auto addCaption = [rows](const std::string& caption, float y) {
        RZLabelTTF* label = RZLabelTTF::createNormalFont(caption, kFont);
        label->setAnchorPoint({0, 0});
        label->setPosition({0, y});
        rows->addChild(label);
        // Values line up at 55 unless the caption is too long. A caption 40 wide gives max(55, 45)
        // = 55, one 60 wide gives 65.
        return std::max(55.0f, label->getContentSize().width + 5);
    };
    const auto addValue = [rows](const std::string& value, float x, float y) {
        RZLabelTTF* label = RZLabelTTF::createNormalFont(value, kFont);
        label->setAnchorPoint({0, 0});
        label->setPosition({x, y});
        rows->addChild(label);
    };
    addValue(std::to_string(m_profile.level), addCaption(text::PROFILE_POPUP_LEVEL, 36), 36);

    float x = addCaption(text::PROFILE_POPUP_BOUNTY, 18);
    // The icon may be missing; the number then takes its place. With x at 55 and an icon 14 wide,
    // the number begins at 55 + 14 + 5 = 74.
    if (Sprite* currency = Sprite::create("pirates_alliance_common_icon_beli.png")) {
        currency->setAnchorPoint({0, 0});
        currency->setPosition({x, 17});
        rows->addChild(currency);
        x += currency->getContentSize().width + 5;
    }
    addValue(m_profile.bounty, x, 18);

    x = addCaption(text::PROFILE_POPUP_ALLIANCE_NAME, 0);
    const bool hasAlliance = !m_profile.allianceName.empty();
    // The name gets what the caption leaves of the row: with x at 55 that is 240 - 55 = 185.
    RZSlideText* alliance = RZSlideText::create(
        hasAlliance ? m_profile.allianceName : std::string(text::PROFILE_POPUP_ALLIANCE_NONE),
        {.width = static_cast<int>(kWidth - x),
         .height = 16,
         .pattern = kFont,
         .isPlain = hasAlliance});
    alliance->setPosition({x, 0});
    alliance->startInnerScheduler();
    rows->addChild(alliance);
}

void UserProfileLayer::setComment(const std::string& comment) {
    // There is an old text only when this is called again after an edit. The new one goes into
    // m_popup, so show() must have made that first.
    if (m_comment) {
        m_comment->removeFromParent();
    }
    m_comment = RZTextArea::createTextAreaAutoResizeHeight(
        comment, PROFILE_POPUP_MESSAGE_RECT.getRect().width,
        {.pattern = FontCodes::FONT_PATTERN_10,
         .color = FontCodes::FONT_COLOR_BLACK,
         .alignment = FontCodes::FONT_ALIGNMENT_CENTER,
         .isPlain = true});
    m_comment->setPosition(PROFILE_POPUP_MESSAGE_RECT.getCenterPoint());
    m_popup->addChild(m_comment, 1);
}

void UserProfileLayer::editComment() {
    const auto verify = [](const TextEditPopupLayer::Texts& texts, RZHttpAgent& agent,
                           AsyncCallback done) {
        // There is one box, so the texts hold exactly one entry.
        UserAllianceDataManager::verifyAlliance(agent, {{"profile", texts[0]}}, done);
    };
    const auto save = [](const TextEditPopupLayer::Texts& texts, RZHttpAgent& agent,
                         AsyncCallback done) {
        UserDataManager::updateProfile(texts[0], agent, done);
    };
    // With no confirmLabel and no doneNote, the editor goes from the check straight to saving and
    // then ends. The box keeps the default isMandatory, so an empty comment is not sent.
    addChild(TextEditPopupLayer::create({.title = text::PROFILE_EDIT_POPUP_NAME,
                                         .saveLabel = text::UPDATE,
                                         .closeLabel = text::CLOSE,
                                         .remainingFormat = text::EDITBOX_REMAIN_SIZE_FORMAT,
                                         .boxes = {{.text = m_profile.profile,
                                                    .placeholder = text::PROFILE_EDIT_PLACE_HOLDER,
                                                    .maxLength = kMaxComment,
                                                    .height = 62}},
                                         .verify = verify,
                                         .save = save,
                                         .saved =
                                             [this](const TextEditPopupLayer::Texts& texts) {
                                                 // Keeps the profile in step with the screen, so that
                                                 // opening the editor again starts from the new text.
                                                 m_profile.profile = texts[0];
                                                 setComment(texts[0]);
                                             }},
                                        m_priority - 3),
             3);
}

// ---- the end ------------------------------------------------------------------------------------

void UserProfileLayer::close() {
    // Stops the back key from starting a second closing while the animation runs.
    m_isShown = false;
    const auto end = [this] {
        // m_closed is emptied before the call, so it cannot be called twice. The removal comes
        // last, as it may destroy this layer.
        if (const auto closed = std::exchange(m_closed, {})) {
            closed();
        }
        removeFromParent();
    };
    if (m_popup) {
        UIAnimation::closePopup(m_popup, engine::Call::create(end));
    } else {
        // Not at once: the opener may still be adding this layer.
        runAction(engine::Call::create(end));
    }
}

void UserProfileLayer::keyBackClicked() {
    // The key counts as handled even when the window is not shown, so it does not go on to the
    // screen below.
    BackKeyExecuteStatus::instance()->setIsDone(true);
    if (m_isShown) {
        SoundManager::playTapSE();
        close();
    }
}
