/*
 * Builds one offer at a time on the screen from its template and reports what becomes of it.
 * show() makes a popup, gives it the offer and draws it; only when the drawing succeeds does the
 * popup become the shown one that current() returns. Drawing walks the components, copies a
 * pattern for each and throws a runtime_error where a needed part is missing. The texts also
 * gather the purchase options, which are then told to the live ops manager. A tap on a purchase
 * button switches those buttons off until completePurchase() or cancelPurchase() follows.
 */
#include "publisher/offer_popup.h"

#include "engine/base/files.h"
#include "engine/core/asset_library.h"
#include "engine/graphics/pixels.h"
#include "engine/scene/template.h"
#include "framework/helpers/text_list.h"
#include "publisher/monitoring_utils.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_log.h"

// Set at the end of show() and emptied by close(); show() turns a new offer away while it is set.
static Ref<OfferPopup> shown;
OfferPopup* OfferPopup::current() { return shown.get(); }

bool OfferPopup::show(const Offer& offer, const std::string& triggerPoint) {
    if (shown) VimbelLog::Log("OFFERUI", "There is already a shown offer!");
    // With an offer already up the asset stays null, so the one check below covers both that case
    // and a template that can't be loaded.
    const auto asset = shown ? nullptr : AssetLibrary::load<Template>("OfferPopup");
    if (!asset) return false;
    const Ref<OfferPopup> popup = asset->instantiate().get<OfferPopup>();
    // Must be set before draw(), which reads the components and fields from the popup's own copy,
    // as the button callbacks do later.
    popup->offer_ = offer;
    popup->triggerPoint_ = triggerPoint;
    try {
        popup->draw();
    } catch (const std::runtime_error& fault) {
        // Takes away whatever was drawn before the fault. The shown reference hasn't been touched
        // yet, so a later show() can try again.
        popup->object().destroyNow();
        VimbelLog::Log("OFFERUI", format("UI Couldn't be shown in trigger point: {0} Reason: {1}",
                                         triggerPoint, fault.what()));
        Vimbel::Event("offerui_not_shown", -1,
                      Params::New().Set("error", fault.what()).Set("trigger_point", triggerPoint));
        return false;
    }
    shown = popup;
    // The options are gathered while the price texts are drawn, so they can't be handed over
    // before draw() is done.
    VimbelLiveOpsManager::Instance().Shown(popup->options_);
    popup->report("vimbel_offer_shown");
    return true;
}

void OfferPopup::close() {
    // A second call finds the reference empty and ends here, so the closed event isn't sent twice.
    if (shown != this) return VimbelLog::LogError("OFFERUI", "No canvas to destroy.");
    report("vimbel_offer_closed");
    shown = nullptr;
    object().destroy();
}

// The shown, closed, purchased and canceled events share these parameters. The offer's name is
// itself a key with the trigger point as its value: an offer "starter" opened at "shop" sends
// starter = shop.
void OfferPopup::report(std::string_view event, std::string_view closeReason) const {
    Params parameters = Params::New()
                            .Set("userSegment", offer_.segment)
                            .Set("iapItemName", joined(optionNames_, ", "))
                            .Set(offer_.offer_name, triggerPoint_);
    if (!closeReason.empty()) parameters.Set("closeReason", closeReason);
    Vimbel::Event(event, MonitoringUtils::Instance().GetCurrentLevel().level, parameters);
}

// --- drawing ---

void OfferPopup::draw() {
    const OfferContainer& size = offer_.template_.container;
    // fillScreen() divides by the height, and the canvas takes both numbers as its reference size.
    if (size.width <= 0 || size.height <= 0) throw std::runtime_error("The container has no size");
    get<UiCanvas>()->reference({size.width, size.height});
    // Pieces are made in the template's order. A type other than these three draws nothing and
    // raises no error.
    for (const OfferComponent& component : offer_.template_.components) {
        if (component.type_ == "image") drawImage(component);
        if (component.type_ == "button") drawButton(component);
        if (component.type_ == "text") drawText(component);
    }
    if (std::ranges::count(offer_.template_.components, "button", &OfferComponent::type_) == 0)
        throw std::runtime_error("Without a button it would cover the game for good");
    fillScreen();
}

// A background as wide as its template fills the window's width, and is squeezed where it would be too tall;
// all else fits the window's height.
void OfferPopup::fillScreen() {
    // The range starts inside out, so the first component sets both ends. All components count,
    // not just the background: in a template 1080 wide, one that sticks out to 1100 makes right
    // 1100, and the usual fit stays.
    float left = 1e9f, right = -1e9f;
    bool hasBackground = false;
    for (const OfferComponent& each : offer_.template_.components) {
        left = std::min(left, each.x);
        right = std::max(right, each.x + each.width);
        hasBackground |= each.type_ == "image" && each.name.find("background") != std::string::npos;
    }
    const OfferContainer& size = offer_.template_.container;
    if (!hasBackground || std::abs(left) > 0.01f || std::abs(right - size.width) > 0.01f) return;
    get<UiCanvas>()->match(0);
    // Only the height is squeezed, and it is never stretched: a template 1920 high in a rect 1600
    // high gets 0.83, in one 2400 high it stays at 1.
    Container->object().localScale({1, std::min(1.0f, rect().size().y / size.height), 1});
}

// The template counts from its top left corner with y downwards; the result counts from the
// container's middle to the component's middle with y upwards. In a container of 1000 by 2000, a
// component at 100, 200 that is 300 wide and 400 high lands at 100 + 150 - 500 = -250 and 1000 -
// 200 - 200 = 600. The middle comes from the component's own width and height even when another
// size is passed.
void OfferPopup::place(UiRect& rect, const OfferComponent& component, Vector2 size) const {
    const OfferContainer& all = offer_.template_.container;
    rect.object().active(true);
    rect.size(size);
    rect.anchoredPosition({component.x + component.width / 2 - all.width / 2,
                           all.height / 2 - component.y - component.height / 2});
}

// A file of a few kilobytes may unfold into sixty megabytes.
std::shared_ptr<Sprite> OfferPopup::fetchedSprite(const std::string& url) {
    constexpr std::size_t MostBytes = 100 << 20;  // five screens and more
    // Nothing is fetched from the net here, so the file has to be stored already. One that can't
    // be read becomes empty data, and the check on the pixels has to catch it.
    const std::string file = Files::read(VimbelLiveOpsManager::fileOf(url)).value_or("");
    Pixels pixels = Pixels::read({reinterpret_cast<const std::uint8_t*>(file.data()), file.size()});
    if (!pixels) throw std::runtime_error("The picture is missing: " + url);
    // Adds up the unpacked bytes of all pictures in this popup. The limit is 104857600 bytes: at
    // 1080 by 2400 with four bytes a pixel a picture takes 10368000, so ten fit and the eleventh
    // throws.
    pictureBytes_ += pixels.bytes.size();
    if (pictureBytes_ > MostBytes) throw std::runtime_error("The pictures are too large");
    return std::make_shared<Sprite>(std::move(pixels));
}

void OfferPopup::drawImage(const OfferComponent& component) {
    // Copies hang below Container, so the scale that fillScreen() sets there reaches them too.
    Picture& picture = copyOf(*ImagePattern, &Container->object());
    picture.sprite(fetchedSprite(component.url));
    // An image takes the size of its own picture, while a button is given the size in the
    // template.
    place(picture.rect(), component, picture.sprite()->size());
}

void OfferPopup::drawButton(const OfferComponent& component) {
    PressButton& button = copyOf(*ButtonPattern, &Container->object());
    button.get<Picture>()->sprite(fetchedSprite(component.url));
    place(button.rect(), component, {component.width, component.height});
    if (component.action == "purchase") {
        button.stakes = Stake::Much;
        purchaseButtons_.push_back(&button);
        // The callback keeps the name, and buy() looks up the option behind it at the moment of
        // the tap.
        button.clicked += [this, name = component.name](PressButton&) { buy(name); };
    } else if (component.action == "close") {
        button.clicked += [this](PressButton&) {
            VimbelLiveOpsManager::Instance().Dismissed(options_);
            // Should Dismissed() already have led to closing this popup, calling close() again
            // would only log an error.
            if (shown == this) close();
        };
    }
}

// Of two with one name, the later counts.
const std::string* OfferPopup::field(const std::string& name) const {
    // Null means that there is no such field, which is not the same as an empty value: drawText()
    // throws on the first and falls back to the template's characters on the second. The pointer
    // leads into offer_, so it holds only while those fields stay unchanged.
    const std::string* value = nullptr;
    for (const MirrorData& each : offer_.template_fields) {
        if (each.key == name) value = &each.value;
    }
    return value;
}

static Align alignOf(const OfferComponent& component) {
    const std::string &across = component.text_align_horizontal, &down = component.text_align_vertical;
    if (across != "LEFT" && across != "JUSTIFY" && across != "CENTER" && across != "RIGHT")
        return Align::TopLeft;
    // The row and column number the nine places: RIGHT with CENTER gives 3 * 1 + 2 = 5, the right
    // end of the middle row. LEFT and JUSTIFY share column 0, and an unknown vertical word means
    // the top row.
    const int column = across == "CENTER" ? 1 : across == "RIGHT" ? 2 : 0;
    const int row = down == "CENTER" ? 1 : down == "BOTTOM" ? 2 : 0;
    return Align(3 * row + column);  // TopLeft, Top, TopRight, Left, …
}

// A font that we have is known by its whole name or by that of its family: "Quicksand-Bold".
static std::shared_ptr<TextStyle> styleOf(const OfferComponent& component,
                                          std::shared_ptr<FontAsset> usualFont) {
    constexpr Color Black{0, 0, 0, 1};
    const auto style = std::make_shared<TextStyle>();
    style->font = std::move(usualFont);
    const std::string& whole = component.font_post_script_name;
    // The whole name comes second so that an exact font wins over its family. If neither exists,
    // the usual font stays. Without a hyphen, find() gives npos and both names are the same.
    for (const std::string& name : {whole.substr(0, whole.find('-')), whole}) {
        if (AssetLibrary::exists("FontAsset", name)) style->font = AssetLibrary::load<FontAsset>(name);
    }
    style->size = float(component.font_size);
    style->color = parseColor(component.fill).value_or(Black);
    style->outline = component.stroke_weight;
    style->outlineColor = parseColor(component.stroke).value_or(Black);
    return style;
}

// A price stands where the field names an option: "gold@price".
void OfferPopup::drawText(const OfferComponent& component) {
    TextBox& text = copyOf(*TextPattern, &Container->object());
    place(text.rect(), component, {component.real_w, component.real_h});
    // The style is set before the price is made, because price() is given the font of this text
    // box.
    text.style(styleOf(component, text.font()));

    const std::string* value = field(component.name);
    if (!value) throw std::runtime_error("Dynamic field is missing: " + component.name);
    std::string words = value->empty() ? component.characters : *value;
    if (component.name.find("@price") != std::string::npos) {
        // The name is kept for the reports even if no option is known by it; the template's
        // characters then stand in for the price.
        optionNames_.push_back(*value);
        const PurchaseOption* option = VimbelLiveOpsManager::Instance().option(*value);
        if (option) options_.push_back(*option);
        words = option ? option->price(*text.font()) : component.characters;
    }
    // Turns a backslash followed by an n into a real line break. Each replacement shortens the
    // text by one character, so the loop ends.
    for (std::size_t at; (at = words.find("\\n")) != words.npos;) words.replace(at, 2, "\n");
    text.text(words);
    text.align(alignOf(component));
    // The template's angle is in radians and turns the other way: 0.5236 becomes about -30
    // degrees.
    if (std::abs(component.rotation) > 0.001f)
        text.object().localAngles({0, 0, -component.rotation * 180 / float(M_PI)});
}

// --- buying ---

void OfferPopup::buy(const std::string& component) {
    VimbelLiveOpsManager& liveOps = VimbelLiveOpsManager::Instance();
    const std::string* name = field(component);
    const PurchaseOption* option = name ? liveOps.option(*name) : nullptr;
    // Has to come before the buttons are switched off, since cancelPurchase() is what switches
    // them on again.
    if (!option || liveOps.PurchaseRequested.empty()) return;  // nobody would tell how it ended
    // Comes before the request, so that an answer given during the call itself can still enable
    // the buttons last.
    enablePurchaseButtons(false);
    liveOps.PurchaseRequested(*option);
}

void OfferPopup::enablePurchaseButtons(bool enabled) {
    for (const Ref<PressButton>& button : purchaseButtons_) button->interactable(enabled);
}

// A purchase sends two events, purchased and then closed, because close() reports as well.
void OfferPopup::completePurchase() {
    VimbelLiveOpsManager::Instance().notePurchased(offer_);
    report("vimbel_offer_purchased");
    close();
}

// The popup stays open, so the player can try again.
void OfferPopup::cancelPurchase(std::string_view closeReason) {
    report("vimbel_offer_canceled", closeReason);
    enablePurchaseButtons(true);
}
