/*
 * Fills the player's code and the application's host into the configured address of the support
 * page, and hands the result to the platform to open.
 */
#include "net/Faq.h"

#include "db/models/user/UserModel.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/TextFormat.h"
#include "framework/platform/AppBridge.h"

std::string Faq::getURL() {
    return formatNamedValues(
        KorvelCommon::m_faq_redirect_url,
        {{"USER_CODE", UserModel::getCode()}, {"HTTP_APP_HOST", KorvelCommon::m_host_app}});
}

void Faq::openURL() {
    execUrlScheme(getURL().c_str());
}
