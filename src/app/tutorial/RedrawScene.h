#pragma once

#include <set>

#include "data/gacha/Drawn.h"
#include "data/gacha/OfferedGasha.h"
#include "framework/core/AsyncResult.h"
#include "framework/core/WeakPointer.h"
#include "resources/HeldResources.h"
#include "text/Resource.h"
#include "ui/scene/RZNormalScene.h"

class Lesson;

// Where a new player draws his first crew: again and again, until he is content. Only then it is
// his.
class RedrawScene : public RZNormalScene {
public:
    void keyBackClickedForScene() override;
    void callbackFromPopScene() override;

protected:
    void initAppearance() override;

private:
    void addPanel();
    void askState();
    void explain();
    void addRecommended();
    void showRecommended();
    void drawCrew(std::function<void()> done);
    void show(const std::shared_ptr<const Drawn>& drawn);
    void showDetail(const CharacterDataDetail& character, std::function<void()> then);
    void showResult(const Drawn& drawn);
    void ask(const rzresource::StringResource& question, std::function<void()> yes);
    void keep();
    void praise();

    std::optional<OfferedGasha> m_gasha;
    HeldResources m_pictures;
    HeldResources m_characters;  // that are recommended
    WeakPointer<Lesson> m_lesson;
    std::set<int> m_seen;  // kinds of characters that an earlier draw has presented
    std::function<void()> m_detailClosed;
    // Children.
    engine::Node* m_button = nullptr;
    engine::Node* m_result = nullptr;
};
