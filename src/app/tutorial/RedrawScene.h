#pragma once

#include "data/gacha/Drawn.h"
#include "framework/core/AsyncResult.h"
#include "resources/HeldResources.h"
#include "text/Resource.h"
#include "ui/scene/RZNormalScene.h"

// Where a new player draws his first crew: again and again, until he is content. Only then it is
// his.
class RedrawScene : public RZNormalScene {
public:
    void keyBackClickedForScene() override;

protected:
    void initAppearance() override;

private:
    void askState();
    void explain();
    void drawCrew(std::function<void(bool)> done);
    void show(const std::shared_ptr<const Drawn>& drawn);
    void showResult(const Drawn& drawn);
    void ask(const rzresource::StringResource& question, std::function<void()> yes);
    void keep();
    void praise();

    HeldResources m_pictures;
    // Children.
    engine::Node* m_button = nullptr;
    engine::Node* m_result = nullptr;
};
