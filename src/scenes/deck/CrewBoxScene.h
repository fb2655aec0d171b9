#pragma once

#include "scenes/deck/CrewVisit.h"
#include "ui/character/CharacterBoxLayer.h"
#include "ui/scene/RZNormalScene.h"

class DeckCharacters;

// A list from which the places of a crew are filled. Its draft is kept when the player goes back.
class CrewBoxScene : public RZNormalScene {
public:
    CrewBoxScene(const CrewVisit& visit, size_t page);
    ~CrewBoxScene() override;

    void initAppearance() override;
    void callbackFromPopScene() override;

protected:
    using Record = CharacterListing::Record;

    // What this list does with the characters.
    virtual void prepare(BoxUse& use) = 0;
    virtual const rzresource::StringResource& getTitle() const {
        return m_visit.kind->boxTitle ? *m_visit.kind->boxTitle : m_visit.kind->title;
    }
    void backButtonPressed() override;
    virtual void leave() { popScene(); }

    // Tells why the character can't stand in that place.
    void refuse(const CharacterDataLite& character, PlaceFault fault);
    // Puts the character into the place. For one with several forms the player chooses first.
    void choose(const CharacterDataLite& character, int place, std::function<void()> done);

    const CrewVisit& m_visit;
    const size_t m_page;
    const std::unique_ptr<CrewDraft> m_draft;
    CharacterBoxLayer* m_box = nullptr;  // a child

private:
    void chooseForm(const CharacterDataDetail& whole, DeckCharacters& characters, int place,
                    std::function<void()> done);
};
