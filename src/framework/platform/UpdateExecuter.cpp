/*
 * Looks up the store pages for both platforms and passes them to execUpdate().
 */
#include "framework/platform/UpdateExecuter.h"

#include "framework/core/RZSecret.h"
#include "framework/platform/AppBridge.h"

void UpdateExecuter::startUpdate() {
    execUpdate(RZSecret::text("m_store_page_ios").c_str(),
               RZSecret::text("m_store_page_android").c_str());
}
