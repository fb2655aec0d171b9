#pragma once

#include <optional>

#include "data/errand/BonusParser.h"
#include "data/growth/LimitBreakBoard.h"
#include "data/user/HeldBack.h"
#include "net/http/ServerCall.h"
#include "resources/HeldResources.h"
#include "scenes/growth/GrowthWays.h"
#include "ui/scene/RZNormalScene.h"

class DetailBoard;
class LimitBreakMap;

// A character's board of limit breaks, with his proficiency and the arena's limit break.
class LimitBreakScene : public RZNormalScene {
public:
    explicit LimitBreakScene(GrowthWays::Context context) : m_context(std::move(context)) {}

    void callbackFromPopScene() override { load(); }

protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    using Record = std::shared_ptr<const CharacterDataDetail>;
    using Gifts = std::vector<QuestResult::Bonus>;

    void load();
    // Takes the character as he is stored now; false when he is gone.
    bool renew();
    void build();
    void welcome();
    void addCharacter();
    void addProficiency();
    void showProficiency();
    void addArenaButton();
    void showHelp(std::vector<std::string> pages);
    // The first extension that he can get also opens its page of the help, and so does a look at
    // the first that he can't get yet.
    enum class Touched { Tapped, Held };
    void touchCell(size_t place, Touched how, const std::function<void()>& then);

    void explain(size_t place);
    void askToOpen();
    void open();
    void opened(ASYNC_RESULT result, const Gifts& gifts);
    void askForProficiency();
    void raise(const std::map<int64_t, int>& items);
    void askForArena();
    void openArena();
    void lightArenaButton(const std::function<void()>& done);
    // Whether a request went well. Else all is read and shown anew, since it may have been done.
    bool accept(ASYNC_RESULT result);
    void guideTo(int64_t item);

    const GrowthWays::Context m_context;
    Record m_character;
    std::optional<LimitBreakBoard> m_board;
    HeldResources m_pictures;
    HeldBack m_unseen;  // until the gifts are shown
    bool m_wasWelcomed = false;
    // Children.
    engine::Node* m_content = nullptr;
    LimitBreakMap* m_map = nullptr;
    engine::Node* m_open = nullptr;  // the button, while a cell is chosen
    engine::Node* m_arena = nullptr;
    DetailBoard* m_figures = nullptr;  // shows his proficiency
};
