/*
 * Receives what Java reports about products, purchases, consumption and billing settings and
 * carries it to the main thread. The records of the two lists and the ends of these lists go to
 * LTPaymentDispatcher, which collects them, while the other answers go straight to its observer.
 * Java strings are turned into C++ text before the post, because a JNIEnv and the references
 * passed to a native method must not be used on another thread. The request number comes back from
 * Java with an answer, so that the observer can match it to its request.
 */
#include "framework/core/JavaText.h"
#include "framework/platform/LTPaymentDispatcher.h"
#include "framework/platform/LTPaymentObserver.h"
#include "framework/platform/MainThread.h"
#include "jni/jp_co_wenara_lusset_lib_LTPaymentBridge.h"

// The answers of the store come on a thread of Java's and go on to the main thread.

using lussetBase::payment::LTPaymentDispatcher;
using lussetBase::payment::LTPaymentObserver;
using lussetBase::payment::LTPaymentProductIAB;

namespace {

// The observer is looked up when the task runs, not when the answer arrives. One that was taken
// away in between isn't called, and a new one hears the answer instead. After releaseInstance the
// lookup makes a new dispatcher without an observer, so the answer is dropped.
void tellObserver(std::function<void(LTPaymentObserver&)> call) {
    postToMainThread([call = std::move(call)] {
        if (LTPaymentObserver* const observer = LTPaymentDispatcher::getInstance()->observer()) {
            call(*observer);
        }
    });
}

}  // namespace

void Java_jp_co_wenara_lusset_lib_LTPaymentBridge_nativeCallbackFuncForLoadProduct(
    JNIEnv* env, jclass, jstring id, jboolean isValid, jstring currency, jstring price,
    jstring displayPrice, jstring title, jstring description, jfloat amount) {
    // The record is filled completely on this thread before it is posted, so the main thread never
    // sees half of it.
    const auto product = std::make_shared<LTPaymentProductIAB>(fromJavaText(env, id));
    product->setValid(isValid);
    product->setCurrencyCode(fromJavaText(env, currency));
    product->setPriceString(fromJavaText(env, price));
    product->setDisplayPrice(fromJavaText(env, displayPrice));
    product->setLocalizedTitle(fromJavaText(env, title));
    product->setLocalizedDescription(fromJavaText(env, description));
    product->setPrice(amount);
    // The lambda copies the shared pointer, which keeps the record alive after this function has
    // returned.
    postToMainThread([=] { LTPaymentDispatcher::getInstance()->addProduct(product); });
}

void Java_jp_co_wenara_lusset_lib_LTPaymentBridge_nativeCallbackFuncForDidFinishLoadingProductList(
    JNIEnv*, jclass) {
    // This has to run after the tasks of the records posted before it, because the dispatcher
    // builds its lists from what has been added by then.
    postToMainThread([] { LTPaymentDispatcher::getInstance()->didFinishLoadingProductList(); });
}

void Java_jp_co_wenara_lusset_lib_LTPaymentBridge_nativeCallbackFuncForDidFailLoadingProductList(
    JNIEnv* env, jclass, jint code, jstring message) {
    // In the initializer, message is still the Java string; in the body it is the C++ copy. A
    // failure doesn't pass through the dispatcher's map, so records that came before it stay there
    // until the next request clears them.
    tellObserver([=, message = fromJavaText(env, message)](LTPaymentObserver& observer) {
        observer.didFailLoadingProductList(code, message.c_str());
    });
}

void Java_jp_co_wenara_lusset_lib_LTPaymentBridge_nativeCallbackFuncForDidFinishPurchaseProduct(
    JNIEnv* env, jclass, jlong request, jstring id, jstring purchaseData, jstring signature) {
    // Java has no unsigned 64-bit type, so the number travels signed and is converted back for the
    // observer: 2^64 - 1 leaves requestPayment as -1 and arrives as 2^64 - 1 again.
    tellObserver([=, id = fromJavaText(env, id), purchaseData = fromJavaText(env, purchaseData),
                  signature = fromJavaText(env, signature)](LTPaymentObserver& observer) {
        // These pointers lead into the captured strings, which end with the task. An observer that
        // needs the text later must copy it.
        observer.didFinishPurchaseProduct(request, id.c_str(), purchaseData.c_str(),
                                          signature.c_str());
    });
}

void Java_jp_co_wenara_lusset_lib_LTPaymentBridge_nativeCallbackFuncForDidFailPurchaseProduct(
    JNIEnv* env, jclass, jlong request, jstring id, jint code, jstring message) {
    // The code is passed on as Java gives it, through the same method that the dispatcher uses for
    // its own negative codes.
    tellObserver([=, id = fromJavaText(env, id),
                  message = fromJavaText(env, message)](LTPaymentObserver& observer) {
        observer.didFailPurchaseProduct(request, id.c_str(), code, message.c_str());
    });
}

void Java_jp_co_wenara_lusset_lib_LTPaymentBridge_nativeCallbackFuncForDidDeferredPurchaseProduct(
    JNIEnv* env, jclass, jlong request, jstring id, jint code, jstring message) {
    // Carries the same values as a failure but has its own method, so that the observer can keep
    // the request open.
    tellObserver([=, id = fromJavaText(env, id),
                  message = fromJavaText(env, message)](LTPaymentObserver& observer) {
        observer.didDeferredPurchaseProduct(request, id.c_str(), code, message.c_str());
    });
}

void Java_jp_co_wenara_lusset_lib_LTPaymentBridge_nativeCallbackFuncForLoadPurchase(
    JNIEnv* env, jclass, jstring id, jstring token, jstring signature) {
    const auto purchase = std::make_shared<LTPaymentProductIAB>(fromJavaText(env, id));
    // Java sends no flag for a purchase, and a new record starts as invalid.
    purchase->setValid(true);
    // consumePurchase later hands this token back to Java, so a purchase can't be consumed by its
    // product identifier alone.
    purchase->setToken(fromJavaText(env, token));
    purchase->setSignature(fromJavaText(env, signature));
    postToMainThread([=] { LTPaymentDispatcher::getInstance()->addPurchase(purchase); });
}

void Java_jp_co_wenara_lusset_lib_LTPaymentBridge_nativeCallbackFuncForDidFinishLoadingPurchaseList(
    JNIEnv*, jclass) {
    postToMainThread([] { LTPaymentDispatcher::getInstance()->didFinishLoadingPurchaseList(); });
}

void Java_jp_co_wenara_lusset_lib_LTPaymentBridge_nativeCallbackFuncForDidFailLoadingPurchaseList(
    JNIEnv* env, jclass, jint code, jstring message) {
    tellObserver([=, message = fromJavaText(env, message)](LTPaymentObserver& observer) {
        observer.didFailLoadingPurchaseList(code, message.c_str());
    });
}

void Java_jp_co_wenara_lusset_lib_LTPaymentBridge_nativeCallbackFuncForDidFinishConsumePurchase(
    JNIEnv* env, jclass, jlong request, jstring id, jstring purchaseData, jstring signature) {
    tellObserver([=, id = fromJavaText(env, id), purchaseData = fromJavaText(env, purchaseData),
                  signature = fromJavaText(env, signature)](LTPaymentObserver& observer) {
        observer.didFinishConsumePurchase(request, id.c_str(), purchaseData.c_str(),
                                          signature.c_str());
    });
}

void Java_jp_co_wenara_lusset_lib_LTPaymentBridge_nativeCallbackFuncForDidFailConsumePurchase(
    JNIEnv* env, jclass, jlong request, jint code, jstring message) {
    // No product identifier comes with this answer; the request number is the only link to the
    // purchase.
    tellObserver([=, message = fromJavaText(env, message)](LTPaymentObserver& observer) {
        observer.didFailConsumePurchase(request, code, message.c_str());
    });
}

void Java_jp_co_wenara_lusset_lib_LTPaymentBridge_nativeCallbackFuncForDidFinishLoadBillingConfig(
    JNIEnv* env, jclass, jstring config) {
    tellObserver([config = fromJavaText(env, config)](LTPaymentObserver& observer) {
        observer.didFinishLoadBillingConfig(config.c_str());
    });
}

void Java_jp_co_wenara_lusset_lib_LTPaymentBridge_nativeCallbackFuncForDidFailLoadBillingConfig(
    JNIEnv* env, jclass, jint code, jstring message) {
    tellObserver([=, message = fromJavaText(env, message)](LTPaymentObserver& observer) {
        observer.didFailLoadBillingConfig(code, message.c_str());
    });
}
