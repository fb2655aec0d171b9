#pragma once

#include <string>
#include <vector>

#include "engine/Node.h"
#include "resources/TopBanners.h"

// The banners at the foot of the title, one after the other.
class TitleBanners : public engine::Node {
public:
    static TitleBanners* create();

    ~TitleBanners() override;
    bool init() override;

    // Before that the node is hidden.
    void show(bool isAnimated);
    void stop();
    // Opens what the banner in view is about.
    void open() const;

private:
    void receive(TopBanners::DownloadBannerResourceCallbackMessage* message);
    void showFirst(bool isAnimated);
    void showNext(float dt);

    struct Banner {
        engine::Node* picture;  // a child
        std::string link;
    };
    std::vector<Banner> m_banners;
    size_t m_current = 0;
};
