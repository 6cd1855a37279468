#include "publisher/offer_popup.h"

#include "engine/asset_library.h"
#include "engine/files.h"
#include "engine/pixels.h"
#include "engine/template.h"
#include "publisher/monitoring_utils.h"
#include "publisher/vimbel.h"

static Ref<OfferPopup> shown;
OfferPopup* OfferPopup::current() { return shown.get(); }

bool OfferPopup::show(const Offer& offer, const std::string& triggerPoint) {
    const auto asset = shown ? nullptr : AssetLibrary::load<Template>("OfferPopup");
    if (!asset) return false;
    const Ref<OfferPopup> popup = asset->instantiate().get<OfferPopup>();
    popup->offer_ = offer;
    popup->triggerPoint_ = triggerPoint;
    try {
        popup->draw();
    } catch (const std::runtime_error& fault) {
        popup->object().destroyNow();
        Vimbel::Event("offerui_not_shown", -1,
                      Params::New().Set("error", fault.what()).Set("trigger_point", triggerPoint));
        return false;
    }
    shown = popup;
    popup->report("vimbel_offer_shown");
    return true;
}

void OfferPopup::close() {
    report("vimbel_offer_closed");
    shown = nullptr;
    object().destroy();
}

void OfferPopup::report(std::string_view event) const {
    Vimbel::Event(event, MonitoringUtils::Instance().GetCurrentLevel().level,
                  Params::New()
                      .Set("userSegment", offer_.segment)
                      .Set("iapItemName", optionNames_)
                      .Set(offer_.offer_name, triggerPoint_));
}

// --- drawing ---

void OfferPopup::draw() {
    const OfferContainer& size = offer_.template_.container;
    get<UiCanvas>()->reference({size.width, size.height});
    for (const OfferComponent& component : offer_.template_.components) {
        if (component.type_ == "image") drawImage(component);
        if (component.type_ == "button") drawButton(component);
        if (component.type_ == "text") drawText(component);
    }
    fillScreen();
}

// A background as wide as its template fills the window's width; all else fits its height.
void OfferPopup::fillScreen() {
    float left = 1e9f, right = -1e9f;
    bool hasBackground = false;
    for (const OfferComponent& each : offer_.template_.components) {
        left = std::min(left, each.x);
        right = std::max(right, each.x + each.width);
        hasBackground |= each.type_ == "image" && each.name.find("background") != std::string::npos;
    }
    const float width = offer_.template_.container.width;
    if (hasBackground && std::abs(left) < 0.01f && std::abs(right - width) < 0.01f) get<UiCanvas>()->match(0);
}

void OfferPopup::place(UiRect& rect, const OfferComponent& component, Vector2 size) const {
    const OfferContainer& all = offer_.template_.container;
    rect.object().active(true);
    rect.size(size);
    rect.anchoredPosition({component.x + component.width / 2 - all.width / 2,
                           all.height / 2 - component.y - component.height / 2});
}

static std::shared_ptr<Sprite> fetchedSprite(const std::string& url) {
    const std::string file = Files::read(VimbelLiveOpsManager::fileOf(url)).value_or("");
    Pixels pixels = Pixels::read({reinterpret_cast<const std::uint8_t*>(file.data()), file.size()});
    if (!pixels) throw std::runtime_error("The picture is missing: " + url);
    return std::make_shared<Sprite>(std::move(pixels));
}

void OfferPopup::drawImage(const OfferComponent& component) {
    Picture& picture = copyOf(*ImagePattern, &Container->object());
    picture.sprite(fetchedSprite(component.url));
    place(picture.rect(), component, picture.sprite()->size());
}

void OfferPopup::drawButton(const OfferComponent& component) {
    PressButton& button = copyOf(*ButtonPattern, &Container->object());
    button.get<Picture>()->sprite(fetchedSprite(component.url));
    place(button.rect(), component, {component.width, component.height});
    if (component.action == "purchase") {
        purchaseButtons_.push_back(&button);
        button.clicked += [this, name = component.name](PressButton&) { buy(name); };
    } else if (component.action == "close") {
        button.clicked += [this](PressButton&) {
            VimbelLiveOpsManager::Instance().Dismissed(offer_);
            close();
        };
    }
}

std::string OfferPopup::field(const std::string& name) const {
    for (const MirrorData& each : offer_.template_fields) {
        if (each.key == name) return each.value;
    }
    throw std::runtime_error("Dynamic field is missing: " + name);
}

static Align alignOf(const OfferComponent& component) {
    const std::string &across = component.text_align_horizontal, &down = component.text_align_vertical;
    const int column = across == "CENTER" ? 1 : across == "RIGHT" ? 2 : 0;
    const int row = down == "CENTER" ? 1 : down == "BOTTOM" ? 2 : 0;
    return Align(3 * row + column);  // TopLeft, Top, TopRight, Left, …
}

// A price stands where the field names an option: "gold@price".
void OfferPopup::drawText(const OfferComponent& component) {
    const std::string value = field(component.name);
    std::string words = value.empty() ? component.characters : value;
    if (component.name.find("@price") != std::string::npos) {
        optionNames_ += (optionNames_.empty() ? "" : ", ") + value;
        const PurchaseOption* option = VimbelLiveOpsManager::Instance().option(value);
        words = option ? option->price() : component.characters;
    }
    for (std::size_t at; (at = words.find("\\n")) != words.npos;) words.replace(at, 2, "\n");

    TextBox& text = copyOf(*TextPattern, &Container->object());
    place(text.rect(), component, {component.real_w, component.real_h});
    text.text(words);
    text.size(float(component.font_size));
    text.color(parseColor(component.fill).value_or(Color{0, 0, 0, 1}));
    text.outline(component.stroke_weight);
    text.align(alignOf(component));
    if (std::abs(component.rotation) > 0.001f)
        text.object().localAngles({0, 0, -component.rotation * 180 / float(M_PI)});
}

// --- buying ---

void OfferPopup::buy(const std::string& component) {
    enablePurchaseButtons(false);
    for (const MirrorData& each : offer_.template_fields) {
        const PurchaseOption* option =
            each.key == component ? VimbelLiveOpsManager::Instance().option(each.value) : nullptr;
        if (option) return VimbelLiveOpsManager::Instance().PurchaseRequested(*option);
    }
    enablePurchaseButtons(true);  // it leads nowhere
}

void OfferPopup::enablePurchaseButtons(bool enabled) {
    for (const Ref<PressButton>& button : purchaseButtons_) button->interactable(enabled);
}

void OfferPopup::completePurchase() {
    VimbelLiveOpsManager::Instance().notePurchased(offer_);
    report("vimbel_offer_purchased");
    close();
}

void OfferPopup::cancelPurchase() {
    report("vimbel_offer_canceled");
    enablePurchaseButtons(true);
}
