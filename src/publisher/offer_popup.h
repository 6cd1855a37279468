// An offer on the screen, drawn from the template that came with it.
//
// Everything an offer needs is looked up while it is drawn. When a text, a price or a picture is missing,
// nothing of it stays, so a player never sees half an offer. The popup keeps its own offer, whatever comes
// later.
#pragma once

#include "engine/canvas/controls.h"
#include "engine/canvas/text_box.h"
#include "engine/canvas/ui_canvas.h"
#include "engine/scene/behaviour.h"
#include "publisher/live_ops.h"

class OfferPopup final : public Behaviour {
public:
    // False when one is there already, or this one can't be drawn.
    static bool show(const Offer& offer, const std::string& triggerPoint);
    static OfferPopup* current();

    // What became of a purchase that the player asked for; until then its buttons rest.
    void completePurchase();
    void cancelPurchase(std::string_view closeReason);
    void close();

    Ref<UiRect> Container;
    Ref<Picture> ImagePattern;
    Ref<PressButton> ButtonPattern;
    Ref<TextBox> TextPattern;
    FIELDS(Behaviour, Container, ImagePattern, ButtonPattern, TextPattern)

private:
    void draw();
    std::shared_ptr<Sprite> fetchedSprite(const std::string& url);
    void drawImage(const OfferComponent& component);
    void drawButton(const OfferComponent& component);
    void drawText(const OfferComponent& component);
    void place(UiRect& rect, const OfferComponent& component, Vector2 size) const;
    void fillScreen();
    const std::string* field(const std::string& name) const;
    void buy(const std::string& component);
    void enablePurchaseButtons(bool enabled);
    void report(std::string_view event, std::string_view closeReason = {}) const;

    Offer offer_;
    std::string triggerPoint_;
    std::size_t pictureBytes_ = 0;
    std::vector<std::string> optionNames_;  // that its prices name
    std::vector<PurchaseOption> options_;   // those of them that there are
    std::vector<Ref<PressButton>> purchaseButtons_;
};
