/*
 * Fetches the list of banners and then their pictures one after another, and calls the delegate
 * with the finished list. m_connector holds the latest request, first that for the list and then
 * that for a picture, so cancelling has just one to drop. A new start cancels the former run and
 * empties the folder before it asks again.
 */
#include "resources/TopBanners.h"

#include "db/models/user/UserModel.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/TextFormat.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"
#include "net/http/RZHttpConnector.h"
#include "net/http/RZHttpResponse.h"
#include "resources/ContainerFetch.h"
#include "resources/ContainerStore.h"
#include "text/RZLanguage.h"

namespace {

constexpr std::string_view kBannerEnding = ".nty";

std::string bannerFolder() {
    return ContainerStore::folder(KorvelCommon::m_banner_cache_dir);
}

// "http://host/banners/x.png.nty" holds the picture x.png.
std::string pictureNameOf(const std::string& address) {
    // In the example the last slash is at 19 and the ending at 25, which leaves 25 - 19 - 1 = 5
    // characters. If the ending occurs only before the slash, all that follows the slash is taken;
    // without a slash or an ending the name is empty.
    const size_t slash = address.rfind('/');
    const size_t ending = address.rfind(kBannerEnding);
    if (slash == address.npos || ending == address.npos) {
        return "";
    }
    return address.substr(slash + 1, ending > slash ? ending - slash - 1 : address.npos);
}

}  // namespace

void TopBanners::startBannerResources(const BannerDelegate& delegate) {
    cancelBannerCallback();
    clearBannerResouces();
    // Set after the cancelling above, which clears the delegate.
    m_delegate = delegate;
    m_banners.clear();
    std::string url = KorvelCommon::m_host_app + "/top_banners";
    if (RZLanguage::getCurrentLanguage() != RZLanguage::LANGUAGE_JAPANESE) {
        url += std::string("?locale=") + RZLanguage::getLanguageCode();
    }
    m_connector = RZHttpConnector::create(url);
    m_connector->setAsyncCallback([this](const RZHttpResponse& response) {
        if (response.getStatusCode() == HTTP_STATUS_OK) {
            receiveList(response);
        }
    });
    m_connector->connect();
}

void TopBanners::cancelBannerCallback() {
    m_delegate.clear();
    if (m_connector) {
        m_connector->drop();
    }
}

void TopBanners::clearBannerResouces() {
    // The containers are let go before their files are deleted.
    m_pictures.clear();
    ContainerStore::removeFolder(bannerFolder());
}

void TopBanners::receiveList(const RZHttpResponse& response) {
    const std::string friendCode = UserModel::getCode();
    for (const yajl_val item : ServerObject(response.json()).items("top_banners")) {
        const ServerObject banner(item);
        const std::string resource = banner.text("resource");
        m_banners.push_back({resource,
                             formatNamedValues(banner.text("action"), {{"USER_CODE", friendCode}}),
                             pictureNameOf(resource)});
    }
    // An empty list goes straight on to the delegate, with no banners.
    fetchPicture(0);
}

// Each picture is requested when the one before it has come. With two banners the index runs
// through 0, 1 and 2, and the call with 2 reports the list.
void TopBanners::fetchPicture(size_t index) {
    if (index < m_banners.size()) {
        const BannerInfo& banner = m_banners[index];
        m_connector = fetchContainer(banner.resource, bannerFolder(),
                                     banner.fileName + std::string(kBannerEnding), m_pictures,
                                     [this, index](bool isThere) {
                                         if (isThere) {
                                             fetchPicture(index + 1);
                                         }
                                     });
        return;
    }
    DownloadBannerResourceCallbackMessage message{m_banners};
    // The member is emptied before the call, so the delegate may start a new run without its own
    // delegate being lost.
    std::exchange(m_delegate, {})(&message);
}
