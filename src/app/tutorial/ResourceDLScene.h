#pragma once

#include <optional>

#include "app/boot/GameResources.h"
#include "framework/platform/KeepAwake.h"
#include "net/http/ServerCall.h"
#include "ui/scene/RZScene.h"

namespace engine {
class MenuItem;
}
class RZLabelAtlas;

// The last step of a new player's road: fetches all that the first hour didn't need, while a movie
// tells of the story. With his next tap he is in the game.
class ResourceDLScene : public RZScene<ResourceDLScene> {
public:
    void initScene() override;
    void update(float dt) override;

private:
    void addMovie();
    void download();
    void showProgress(int percentage, int files);
    void downloaded();
    void attached();

    void askToLeave(engine::MenuItem*);
    // Each step comes again until it succeeds.
    void finish();
    void fetchMyData();
    void leave();
    using Request = std::function<void(RZHttpAgent&, AsyncCallback)>;
    void repeat(const Request& request, std::function<void()> then);

    GameResources m_resources;
    std::optional<KeepAwake> m_keepAwake;
    // Children.
    engine::Node* m_sign = nullptr;
    RZLabelAtlas* m_number = nullptr;
    engine::Node* m_button = nullptr;
};
