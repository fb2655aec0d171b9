/*
 * Turns the result of a power-up check into a popup. A table gives for each check listed there a
 * function that builds the body and the kind of answers; ask() looks the check up, builds the rows
 * from the selection and ties the callbacks to the buttons. isQuestion() reads the same table, so
 * that both agree on what is a mere notice. StoredCrew has a popup of its own and is not in the
 * table.
 */
#include "scenes/growth/PowerUpQuestions.h"

#include "data/user/UserDataManager.h"
#include "framework/core/TextFormat.h"
#include "text/common.h"
#include "text/reinforce_confirm.h"
#include "ui/character/GainRow.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/popup/DeckWarningPopups.h"
#include "ui/popup/Popup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/UtilityForCharacter.h"

using Selection = ReinforceSelectedCharacterData;
namespace text = rzresource::reinforce_confirm;

namespace PowerUpQuestions {
namespace {

using Rows = std::vector<PopupRow>;

// Icons of the materials that pass the test, one per entry of the selection: an entry of 5 units
// gives a single icon with the number 5 on it. The row is built even if nothing passes.
template <class Test>
PopupRow findMaterials(const Selection& selection, const Test& test) {
    RZPopupWindow::Items icons;
    for (const auto& [material, units] : selection.getEntries()) {
        if (!test(*material)) {
            continue;
        }
        auto* icon = UtilityForCharacter::createIconWithCounts(*material);
        icon->addMultipliedNumber(units);
        icons.push_back(icon);
    }
    return PopupRow::characters(icons);
}

// Treats the pluses of the chosen materials together as the points to be added to the base.
Rows createPlus(const Selection& selection) {
    return createPlusRows(*selection.getBaseCharacter(), selection.getAllMaterialsPlus(),
                          {.heading = text::PLUS_STR, .question = text::PLUS_REMAIN_CONFIRM});
}

Rows createArenaPoints(const Selection& selection) {
    const CharacterDataDetail& base = *selection.getBaseCharacter();
    // Room left under the character's limit, after the points spent on its three kinds of skill: a
    // limit of 100 with 30, 20 and 10 spent leaves 40. More spent than the limit would make it
    // negative, hence the 0 as lower bound when it is shown.
    const int room = base.piratesSkillLimitPoint - base.zurovezEraroPointForActiveSkill -
                     base.zurovezEraroPointForPassiveSkill - base.zurovezEraroPointForGpAbility;
    const auto createRow = [](const rzresource::StringResource& name, int points) {
        GainRow* row = GainRow::create({230, 18}, {.name = name});
        row->show(points);
        return row;
    };
    return {8,
            text::ZUROVEZ_ERARO_ALERT_1,
            8,
            lines({createRow(text::ZUROVEZ_ERARO_ALERT_OBTAIN_POINT,
                             selection.getAllMaterialsZurovezEraroPoint()),
                   createRow(text::ZUROVEZ_ERARO_ALERT_AVAILABLE_POINT, std::max(room, 0))}),
            8,
            PopupRow::red(text::ZUROVEZ_ERARO_ALERT_2)};
}

// Ok marks a notice: isQuestion() is false for it.
enum class Answers { YesNo, OkCancel, Ok };

// One entry of the table. The body is built by a plain function pointer, so the lambdas in the
// table can't capture and get what they need through the selection. An entry without answers is a
// yes-no question.
struct Question {
    PowerUpCheck check;
    Rows (*createBody)(const Selection& selection);
    Answers answers = Answers::YesNo;
};

// The result points into a static table and stays valid. It is null for a check without an entry,
// which callers have to handle.
const Question* find(PowerUpCheck check) {
    using enum PowerUpCheck;
    static const Question kQuestions[] = {
        {Coins, [](const Selection&) -> Rows { return {text::SHORT_OF_MONEY_STR}; }, Answers::Ok},
        {FullyGrown, [](const Selection&) -> Rows { return {text::ALL_MAX_CHARA_ALERT}; },
         Answers::Ok},
        {BookWithoutSlot,
         [](const Selection& selection) -> Rows {
             return {8, findMaterials(selection, [](const auto& c) { return c.isSecretBook(); }),
                     8, text::HAS_SECRETBOOK_ALERT_3,
                     4, text::HAS_SECRETBOOK_ALERT_2,
                     4, text::HAS_SECRETBOOK_ALERT_1};
         }},
        {Precious,
         [](const Selection& selection) -> Rows {
             // One of the four signs is enough: a rarity above 2, a plus, an option skill or a
             // limit break. A material of rarity 1 with a single plus point is therefore shown
             // too.
             const auto isPrecious = [](const auto& c) {
                 return c.rarity > 2 || c.getTotalPlus() > 0 || !c.optionSkills.empty() ||
                        c.limitBreakSequence > 0;
             };
             return {8, findMaterials(selection, isPrecious),
                     8, text::RARE_STR,
                     4, text::CCONFIRM_TEXT};
         }},
        {Plus, createPlus},
        {BookBeyondMost,
         [](const Selection&) -> Rows {
             return {text::SECRET_BOOK_OVER_MAX_TITLE_1,
                     4,
                     text::SECRET_BOOK_OVER_MAX_TITLE_2,
                     4,
                     PopupRow::red(text::SECRET_BOOK_OVER_MAX_DESC_1),
                     8,
                     text::SECRET_BOOK_OVER_MAX_DESC_2,
                     4,
                     text::SECRET_BOOK_OVER_MAX_DESC_3};
         },
         Answers::OkCancel},
        {Reinforced,
         [](const Selection& selection) -> Rows {
             const auto isReinforced = [](const auto& c) { return c.reinforceCount > 0; };
             return {8, findMaterials(selection, isReinforced),
                     8, text::HAS_REINFORCED_CHARACTER_ALERT_1,
                     4, text::HAS_REINFORCED_CHARACTER_ALERT_2};
         },
         Answers::OkCancel},
        {ArenaPointsBeyondMost, createArenaPoints, Answers::OkCancel},
        {NoGrowth,
         [](const Selection&) -> Rows {
             return {text::CONFIRM_NO_GROWTH_POPUP_ALERT_DETAIL, 8,
                     PopupRow::red(text::CONFIRM_NO_GROWTH_POPUP_ALERT)};
         }},
        {NoPlusPoints, [](const Selection&) -> Rows { return {text::STATUSUP_POPUP_BODY}; },
         Answers::Ok},
    };
    // The projection compares the check of each entry; the first match wins, so a second entry for
    // the same check would have no effect.
    const auto* const found = std::ranges::find(kQuestions, check, &Question::check);
    return found == std::end(kQuestions) ? nullptr : found;
}

}  // namespace

// A check without an entry counts as a question. StoredCrew relies on this, since its popup takes
// both a yes and a no.
bool isQuestion(PowerUpCheck check) {
    const Question* const question = find(check);
    return !question || question->answers != Answers::Ok;
}

void ask(RZNormalScene& screen, PowerUpCheck check, const Selection& selection,
         const std::function<void()>& yes, const std::function<void()>& no) {
    ScreenPopups& popups = screen.popups();
    // Must come before the lookup, which would find nothing for this check and end without a
    // popup.
    if (check == PowerUpCheck::StoredCrew) {
        popups.show(UtilityForPopup::createStoredCrewWarning(
            UtilityForPopup::StoredCrewLoss::PowerUp, yes, no));
        return;
    }
    const Question* const question = find(check);
    // Neither callback runs in this case, so a caller waiting for an answer gets none. A new check
    // needs an entry in the table or a branch like the one above.
    if (!question) {
        return;
    }
    Popup popup{.title = text::ALERT, .isWarning = true, .rows = question->createBody(selection)};
    switch (question->answers) {
    case Answers::YesNo: popup.buttons = {Popup::yes(yes), Popup::no(no)}; break;
    case Answers::OkCancel:
        popup.buttons = {Popup::ok(yes),
                         {.label = rzresource::common::CANCEL_STR, .then = no, .isBack = true}};
        break;
    // Even a notice has two ways out: OK runs the yes callback, while the entry marked as back
    // runs the no callback. Callers can't take the yes of a notice for consent and should ask
    // isQuestion() first.
    case Answers::Ok:
        popup.buttons = {Popup::ok(yes), {.label = "", .then = no, .isBack = true}};
        break;
    }
    popups.show(popup);
}

// Compares the pluses before and after the addition and appends a warning if points would be lost.
// The base and the points come as parameters, so it also works without a selection.
std::vector<PopupRow> createPlusRows(const CharacterDataLite& base, const PlusValues& added,
                                     const PlusWords& words) {
    const PlusValues now = getPlusValues(base);
    const PlusValues after = getPlusValuesAfter(base, added);
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    // Each line passes the limit, the present and the resulting plus, in this order, which the
    // placeholders of the texts have to match.
    Rows rows = {8, words.heading, 8,
                 lines({formatText(text::PLUS_HEALTH.get(), user.getMaxPlusStamina(), now.stamina,
                                   after.stamina),
                        formatText(text::PLUS_ATTACK_DAMAGE.get(), user.getMaxPlusAttack(),
                                   now.attack, after.attack),
                        formatText(text::PLUS_RESTORATION.get(), user.getMaxPlusHealing(),
                                   now.healing, after.healing)})};
    // Points that don't show up in the result are lost: 95 now and 10 added, with 99 afterwards,
    // lose 95 + 10 - 99 = 6. At 0 the rows end without the question.
    if (const int lost = now.total() + added.total() - after.total(); lost > 0) {
        const Rows question = {8, lines({PopupRow::red(formatText(text::PLUS_REMAIN.get(), lost)),
                                         PopupRow::red(words.question)})};
        rows.insert(rows.end(), question.begin(), question.end());
    }
    return rows;
}

}  // namespace PowerUpQuestions
