#pragma once

#include <optional>

#include "resources/HeldResources.h"
#include "scenes/character/ArenaPage.h"
#include "ui/character/CharacterVisit.h"
#include "ui/scene/RZNormalScene.h"

class CharacterFigure;
class NewCharacterLayer;
class RZTouchStopLayer;
class StoryPage;

// The close look at a character: his figure with pages of values and skills, his story, and what
// can be done with him.
class CharacterDetailScene : public RZNormalScene {
public:
    explicit CharacterDetailScene(const CharacterVisit& visit)
        : m_visit(visit),
          m_arenaSkills(visit.opensGp ? ArenaPage::Skills::GrandParty : ArenaPage::Skills::Fights) {
    }

    // His co-op abilities were just released: his page shows the lock burst, then what he can do.
    void showRelease(bool isByLevel, const std::function<void()>& then = {});

    void callbackFromPopScene() override;
    void callBackForApplicationWillEnterForeground() override;

    // A tap beside all buttons leaves the screen, and a finger that rests there opens the story.
    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;
    void ccTouchCancelled(engine::Touch* touch) override;

protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    using Page = CharacterVisit::Page;

    // ---- the way in ----
    void bringUpToDate();
    void bringArenaUpToDate();
    void loadPictures();
    void picturesLoaded();
    void begin();
    void addTitle();
    // Explains pairs, two forms and the like, each when first seen; false when nothing is new.
    bool showFirstHelp();
    void firstPageShown(float);
    void speak(float);

    // ---- pages ----
    // A pair fights as one in the arena and in co-op.
    ShownCharacter getShown() const;
    void take(std::shared_ptr<const CharacterDataDetail> character);
    // Makes the page anew, whenever character, form or page have changed.
    void buildPage();
    engine::Node* createStatusPage();
    engine::Node* createArenaPage();
    engine::Node* createCoopPage();
    void takeAsHeld();
    void addTurnButton();
    void slideTurnButtonIn();
    // Where only one form fights on that page, asks for it first.
    void turnTo(size_t page);
    void askForForm(size_t page);
    void setForm(int form);
    void switchLimitBreak();
    void explain(const Explanation& explanation);
    void showSkills(bool isArena);

    // ---- story ----
    void openStory();
    void openStoryHeld(float) { openStory(); }
    void closeStory();

    // ---- ways out ----
    void leave();
    void saveCrew(std::function<void()> then, std::function<void()> refused);
    void grow();

    CharacterVisit m_visit;
    std::shared_ptr<const CharacterDataDetail> m_character;
    std::shared_ptr<const CharacterDataDetail> m_finalForm;  // null for whom the player hasn't got
    // What he was before the switch, while his highest limit break is shown.
    std::shared_ptr<const CharacterDataDetail> m_beforeSwitch;
    std::vector<Page> m_pages;
    size_t m_page = 0;
    int m_form = 0;
    int m_fightingForm = 0;             // for the pages of arena and co-op
    std::optional<int> m_formSeenLast;  // in the view of all his skills
    ArenaPage::Skills m_arenaSkills;
    bool m_wasFetched = false;
    bool m_wasSeen = false;  // his page of values, which opens with sound
    bool m_isTouched = false;
    bool m_isLeaving = false;
    HeldResources m_pictures;
    // Children, while they are there.
    CharacterFigure* m_figure = nullptr;
    engine::Node* m_board = nullptr;
    engine::Node* m_strip = nullptr;
    engine::Node* m_turnButton = nullptr;
    StoryPage* m_story = nullptr;
    NewCharacterLayer* m_arrival = nullptr;
    RZTouchStopLayer* m_opening = nullptr;
};
