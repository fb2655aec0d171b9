#pragma once

#include "resources/ServerDocuments.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scroll/LTScrollEventListener.h"

class RZTextArea;

// One of the texts that the law or the operators ask for. Lies over the screen that opened it.
class DocumentScene : public RZNormalScene, public LTScrollEventListener {
public:
    explicit DocumentScene(Document document) : m_document(document) {}

    // A tap on a link opens it.
    void scrollViewTouchBegan(engine::Touch* touch) override;
    void scrollViewTouchEnded(engine::Touch* touch) override;

private:
    void initAppearance() override;
    void initEnd() override { m_isBackKeyEnabled = true; }
    void backButtonPressed() override;

    void show(const std::string& text);
    void download();
    void downloaded(ServerDocuments::DownloadDocumentCallbackMessage* message);
    void askForConsent();

    const Document m_document;
    ServerDocuments m_documents;
    engine::Point m_touchStart;
    // Children.
    engine::Node* m_view = nullptr;
    RZTextArea* m_text = nullptr;
};
