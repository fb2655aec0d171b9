#pragma once

#include <functional>

#include "engine/Layer.h"
#include "resources/ResourceRemoval.h"

class RZLoadingPopup;

// Deletes what was downloaded, a file with each frame, and shows how far it has got. Whoever made
// it takes it away when it is done.
class DownloadDataDeletePopupLayer : public engine::Layer {
public:
    enum DELETE_DATA_TYPE {
        DELETE_RESOURCES = 0,
        DELETE_RESOURCES_AND_MASTER = 2,  // both depend on the language
    };

    static DownloadDataDeletePopupLayer* create(DELETE_DATA_TYPE type, std::function<void()> done);
    bool init(DELETE_DATA_TYPE type, std::function<void()> done);
    using Layer::init;

    void update(float dt) override;

private:
    ResourceRemoval m_removal;
    std::function<void()> m_done;
    bool m_isMasterDeleted = false;
    int m_total = 0;
    int m_remaining = 0;
    RZLoadingPopup* m_popup = nullptr;  // a child
};
