#include "scenes/growth/PowerUpQuestions.h"

#include "data/user/UserDataManager.h"
#include "framework/core/TextFormat.h"
#include "text/common.h"
#include "text/reinforce_confirm.h"
#include "ui/character/GainRow.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/popup/DeckWarningPopups.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/widgets/RZPopupWindow.h"

using Popup = RZPopupWindow;
using Selection = ReinforceSelectedCharacterData;
namespace text = rzresource::reinforce_confirm;

namespace PowerUpQuestions {
namespace {

constexpr auto kRed = Popup::FONT_COLOR_RED;

template <class Test>
void addIcons(Popup& popup, const Selection& selection, const Test& test) {
    Popup::Items icons;
    for (const auto& [material, units] : selection.getEntries()) {
        if (!test(*material)) {
            continue;
        }
        if (auto* icon = UtilityForCharacter::createIconWithCounts(*material)) {
            icon->addMultipliedNumber(units);
            icons.push_back(icon);
        }
    }
    if (!icons.empty()) {
        popup.addCharacterIconScrollView(icons);
    }
}

// From the bottom up.
void addLines(Popup& popup, std::initializer_list<const rzresource::StringResource*> lines) {
    for (const rzresource::StringResource* line : lines) {
        popup.addTextArea(*line);
        popup.addHeight(4);
    }
    popup.addHeight(4);
}

void addPlus(Popup& popup, const Selection& selection) {
    addPlusRows(popup, *selection.getBaseCharacter(), selection.getAllMaterialsPlus(),
                {.heading = text::PLUS_STR, .question = text::PLUS_REMAIN_CONFIRM});
}

void addArenaPoints(Popup& popup, const Selection& selection) {
    const CharacterDataDetail& base = *selection.getBaseCharacter();
    const int room = base.piratesSkillLimitPoint - base.zurovezEraroPointForActiveSkill -
                     base.zurovezEraroPointForPassiveSkill - base.zurovezEraroPointForGpAbility;
    popup.addTextArea(text::ZUROVEZ_ERARO_ALERT_2, kRed);
    popup.addHeight(8);
    const std::pair<const rzresource::StringResource&, int> rows[] = {
        {text::ZUROVEZ_ERARO_ALERT_AVAILABLE_POINT, std::max(room, 0)},
        {text::ZUROVEZ_ERARO_ALERT_OBTAIN_POINT, selection.getAllMaterialsZurovezEraroPoint()},
    };
    for (const auto& [name, points] : rows) {
        GainRow* row = GainRow::create({230, 18}, {.name = name});
        row->show(points);
        popup.addItem(row);
    }
    popup.addHeight(8);
    popup.addTextArea(text::ZUROVEZ_ERARO_ALERT_1);
}

enum class Answers { YesNo, OkCancel, Ok };

struct Question {
    PowerUpCheck check;
    void (*addBody)(Popup& popup, const Selection& selection);
    Answers answers = Answers::YesNo;
};

const Question* find(PowerUpCheck check) {
    using enum PowerUpCheck;
    static const Question kQuestions[] = {
        {Coins,
         [](Popup& popup, const Selection&) { addLines(popup, {&text::SHORT_OF_MONEY_STR}); },
         Answers::Ok},
        {FullyGrown,
         [](Popup& popup, const Selection&) { addLines(popup, {&text::ALL_MAX_CHARA_ALERT}); },
         Answers::Ok},
        {BookWithoutSlot,
         [](Popup& popup, const Selection& selection) {
             addLines(popup, {&text::HAS_SECRETBOOK_ALERT_1, &text::HAS_SECRETBOOK_ALERT_2,
                              &text::HAS_SECRETBOOK_ALERT_3});
             addIcons(popup, selection, [](const auto& c) { return c.isSecretBook(); });
         }},
        {Precious,
         [](Popup& popup, const Selection& selection) {
             addLines(popup, {&text::CCONFIRM_TEXT, &text::RARE_STR});
             addIcons(popup, selection, [](const auto& c) {
                 return c.rarity > 2 || c.getTotalPlus() > 0 || !c.optionSkills.empty() ||
                        c.limitBreakSequence > 0;
             });
         }},
        {Plus, addPlus},
        {BookBeyondMost,
         [](Popup& popup, const Selection&) {
             addLines(popup,
                      {&text::SECRET_BOOK_OVER_MAX_DESC_3, &text::SECRET_BOOK_OVER_MAX_DESC_2});
             popup.addTextArea(text::SECRET_BOOK_OVER_MAX_DESC_1, kRed);
             popup.addHeight(4);
             addLines(popup,
                      {&text::SECRET_BOOK_OVER_MAX_TITLE_2, &text::SECRET_BOOK_OVER_MAX_TITLE_1});
         },
         Answers::OkCancel},
        {Reinforced,
         [](Popup& popup, const Selection& selection) {
             addLines(popup, {&text::HAS_REINFORCED_CHARACTER_ALERT_2,
                              &text::HAS_REINFORCED_CHARACTER_ALERT_1});
             addIcons(popup, selection, [](const auto& c) { return c.reinforceCount > 0; });
         },
         Answers::OkCancel},
        {ArenaPointsBeyondMost, addArenaPoints, Answers::OkCancel},
        {NoGrowth,
         [](Popup& popup, const Selection&) {
             popup.addTextArea(text::CONFIRM_NO_GROWTH_POPUP_ALERT, kRed);
             popup.addHeight(8);
             popup.addTextArea(text::CONFIRM_NO_GROWTH_POPUP_ALERT_DETAIL);
         }},
        {NoPlusPoints,
         [](Popup& popup, const Selection&) { addLines(popup, {&text::STATUSUP_POPUP_BODY}); },
         Answers::Ok},
    };
    const auto* const found = std::ranges::find(kQuestions, check, &Question::check);
    return found == std::end(kQuestions) ? nullptr : found;
}

}  // namespace

bool isQuestion(PowerUpCheck check) {
    const Question* const question = find(check);
    return !question || question->answers != Answers::Ok;
}

Popup* create(PowerUpCheck check, const Selection& selection, const TapAction& yes,
              const TapAction& no, int priority) {
    if (check == PowerUpCheck::StoredCrew) {
        return UtilityForPopup::createStoredCrewWarning(UtilityForPopup::StoredCrewLoss::PowerUp,
                                                        yes, no, priority);
    }
    const Question* const question = find(check);
    if (!question) {
        return nullptr;
    }
    Popup* popup = Popup::createMessagePopup(priority);
    switch (question->answers) {
    case Answers::YesNo: popup->addYesNoButton(yes, no); break;
    case Answers::OkCancel:
        popup->addTwoButton(rzresource::common::OK_STR, yes, rzresource::common::CANCEL_STR, no);
        break;
    case Answers::Ok: popup->addYesButton(yes); break;
    }
    popup->addHeight(Popup::MARGIN);
    question->addBody(*popup, selection);
    popup->addHeight(8);
    popup->addTitle(text::ALERT, kRed);
    popup->resizeHeight();
    return popup;
}

void addPlusRows(Popup& popup, const CharacterDataLite& base, const PlusValues& added,
                 const PlusWords& words) {
    const PlusValues now = getPlusValues(base);
    const PlusValues after = getPlusValuesAfter(base, added);
    const int lost = now.total() + added.total() - after.total();
    if (lost > 0) {
        popup.addLabel(words.question, kRed);
        popup.addLabel(formatText(text::PLUS_REMAIN.get(), lost), kRed);
        popup.addHeight(8);
    }
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    popup.addLabel(formatText(text::PLUS_RESTORATION.get(), user.getMaxPlusHealing(), now.healing,
                              after.healing));
    popup.addLabel(formatText(text::PLUS_ATTACK_DAMAGE.get(), user.getMaxPlusAttack(), now.attack,
                              after.attack));
    popup.addLabel(
        formatText(text::PLUS_HEALTH.get(), user.getMaxPlusStamina(), now.stamina, after.stamina));
    popup.addHeight(8);
    popup.addTextArea(words.heading);
}

}  // namespace PowerUpQuestions
