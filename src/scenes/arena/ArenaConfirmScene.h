#pragma once

#include "data/arena/OpenFight.h"
#include "resources/HeldResources.h"
#include "scenes/arena/MatchKind.h"
#include "scenes/arena/Opponent.h"
#include "scenes/deck/CrewSaving.h"
#include "ui/scene/RZNormalScene.h"

class CrewPage;
class CrewPager;

// The last look before a fight: the opponent above, the player's crews below, among which he
// chooses.
class ArenaConfirmScene : public RZNormalScene {
public:
    enum class Visit {
        Free,
        MustFight,  // on a trail, where he has met somebody
        OnlyLook,
        BetweenFights,  // of a match; nothing leads away from there
    };
    explicit ArenaConfirmScene(Opponent opponent, Visit visit = Visit::Free);

    void initAppearance() override;
    void callbackFromPopScene() override;
    void keyBackClicked() override;

protected:
    // ---- what a match does in its own way ----
    virtual std::vector<int64_t> getPictures() const;
    virtual CrewPage* createOpponent();
    virtual size_t countPages() const;
    virtual const ArenaDeck& getCrew(size_t page) const;
    virtual int getOwnPower(size_t page) const;
    virtual CrewPage* createPage(size_t page);
    // Both make the shown page the one in use.
    virtual void save(RZHttpAgent& agent, AsyncCallback done);
    virtual bool needsSave() const;
    // Whether the server lacks a crew that is to fight.
    virtual bool hasUnsavedCrew(size_t page) const;
    virtual bool hasMainMember(size_t page) const;
    virtual bool isTooDear(size_t page) const;
    virtual FightUnderWay begin(size_t page) const;
    virtual void addButtons();
    virtual void shown() {}

    void backButtonPressed() override;

    // With a counter for what is left today.
    void addFightButton(const rzlayout::Layout& picture, const rzlayout::Layout& mark, int left,
                        float aside = 0);
    void addEditButton(const std::string& picture, const engine::Point& middle);
    size_t getPage() const;
    // After crews have changed.
    void buildPages();
    // Goes on once the crews are saved, or can't be.
    void leave(std::function<void()> go);
    void fight();

    const FightType m_type;
    const Visit m_visit;

private:
    void show();
    void addBackground();
    void addEventBackground();
    void addEventButtons();
    CrewPage* createEventOpponent();
    CrewPage* createEventPage(size_t page);
    // The counter's first mark, and how far the next ones stand from it.
    struct Marks {
        std::string picture;
        engine::Point first;
        float step;
    };
    void addFightButton(const std::string& picture, const engine::Point& middle, const Marks& marks,
                        int left);
    void addArrows();
    void turn(int direction);
    void edit();
    void showEdited();
    void offerEditor();
    void fightOnceSaved(size_t page);

    const Opponent m_opponent;
    HeldResources m_pictures;
    CrewSaving m_saving;
    CrewPager* m_pager = nullptr;  // a child
    bool m_isEditing = false;
};

struct TrailOpponentScene : ArenaConfirmScene {
    TrailOpponentScene(const ArenaOpponents::Computer& opponent, bool mustFight);
};
