#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/FastDelegate.h"
#include "resources/HeldResources.h"

class RZHttpConnector;
class RZHttpResponse;

// The banners of the title screen, which come anew each time. Main thread only.
class TopBanners {
public:
    struct BannerInfo {
        std::string resource;  // the address of the picture's container
        std::string action;    // what a tap opens
        std::string fileName;  // of the picture
    };
    struct DownloadBannerResourceCallbackMessage {
        std::vector<BannerInfo> banners;
    };
    using BannerDelegate = FastDelegate1<DownloadBannerResourceCallbackMessage*>;

    ~TopBanners() { cancelBannerCallback(); }

    // The delegate is called when all pictures are there. If one can't be had, no banner is shown
    // and nobody is told.
    void startBannerResources(const BannerDelegate& delegate);
    void cancelBannerCallback();
    void clearBannerResouces();

private:
    void receiveList(const RZHttpResponse& response);
    void fetchPicture(size_t index);

    BannerDelegate m_delegate;
    std::shared_ptr<RZHttpConnector> m_connector;
    std::vector<BannerInfo> m_banners;
    HeldResources m_pictures;
};
