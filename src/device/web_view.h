// A page of the web inside the game, on a sheet that the player can close.
//
// It is a modest browser: of a page it shows the words, the headings and the links, and it follows the links.
#pragma once

#include <functional>
#include <string>

#include "engine/canvas/controls.h"
#include "engine/canvas/text_box.h"
#include "engine/canvas/text_links.h"
#include "engine/net/http.h"

class WebView final : public Behaviour {
public:
    // Told once: "completed" when a link led to the last path, else "user_closed".
    using WhenClosed = std::function<void(const std::string& reason)>;
    // Replaces the one that is open.
    static void open(const std::string& address, std::string lastPath, WhenClosed whenClosed);
    static bool isOpen();

    Ref<TextBox> Address, Page;
    Ref<TextLinks> Links;
    Ref<PressButton> CloseButton;
    FIELDS(Behaviour, Address, Page, Links, CloseButton)

protected:
    void whenCreated() override;
    void eachStep() override;

private:
    void visit(const std::string& link);
    void close(const std::string& reason);

    std::string origin_, lastPath_;
    WhenClosed whenClosed_;
    HttpCall call_;
};
