/*
 * Gets the token from the phone's push service and posts it to the game server. The shared
 * m_upload both holds the running request and tells that one is under way.
 */
#include "data/start/RZNotificationContext.h"

#include "framework/core/KorvelCommon.h"
#include "framework/json/JsonText.h"
#include "framework/platform/LTNotificationManager.h"
#include "net/http/RZHttpConnector.h"

RZNotificationContext& RZNotificationContext::getInstance() {
    static RZNotificationContext context;
    return context;
}

void RZNotificationContext::startRegistNotification() {
    Notification::LTNotificationManager::getInstance()->registRemoteNotification(
        [this](const char* token) {
            // A token that comes while another is under way is the same one.
            if (token && !m_upload) {
                upload(token);
            }
        },
        [](const char*) {});
}

void RZNotificationContext::upload(const std::string& token) {
    m_upload = RZHttpConnector::create(KorvelCommon::m_host_app + "/users/token",
                                       lussetBase::Net::WebRequest::METHOD_POST);
    m_upload->setRequestBody(rizud::alt_json::jsonObject({{"push_notification_token", token}}));
    m_upload->setAsyncCallback([this](const RZHttpResponse&) { m_upload.reset(); });
    // A failure clears m_upload as well, or no later token would ever be sent. Nothing is tried
    // again here; the next token that comes starts a new upload.
    m_upload->setAsyncErrorCallback([this](const RZHttpError&) { m_upload.reset(); });
    m_upload->connect();
}
