/*
 * Reads moving pictures into films and plays them frame by frame. play() shows the first frame and
 * sets its time, which eachStep() then uses up. readFilm() refuses a file without frames, because
 * film() and play() take the first one unasked.
 */
#include "engine/canvas/film.h"

#include "engine/base/clock.h"
#include "engine/core/asset_library.h"
#include "engine/graphics/moving_pixels.h"

static std::shared_ptr<Asset> readFilm(const std::string& file, std::string_view address) {
    const auto film = std::make_shared<Film>();
    for (MovingPixels& each : MovingPixels::readFile(file))
        film->frames.push_back({std::make_shared<Sprite>(std::move(each.pixels)), each.seconds});
    if (!film->frames.empty()) return film;
    logError("Film", "\"" + std::string(address) + "\" is no moving picture");
    return nullptr;
}

static const bool isKnown = (AssetLibrary::add("Film", {"films", {".gif", ".webp"}, readFilm}), true);

void MovingPicture::film(std::shared_ptr<Film> film) {
    film_ = std::move(film);
    isPlaying_ = false;
    sprite(film_ ? film_->frames.front().sprite : nullptr);
}

void MovingPicture::whenCreated() {
    if (film_ && !sprite()) film(film_);
}

void MovingPicture::play() {
    if (!film_) return;
    shown_ = 0;
    left_ = film_->frames.front().seconds;
    isPlaying_ = true;
    sprite(film_->frames.front().sprite);
}

void MovingPicture::stop() { isPlaying_ = false; }

void MovingPicture::eachStep() {
    if (!isPlaying_) return;
    const auto& frames = film_->frames;
    bool atEnd = false;
    // A long step may pass several frames: with 0.1 left, frames of 0.1 and a step of 0.25, left_
    // goes through -0.15 and -0.05 to 0.05, two frames on.
    for (left_ -= float(Clock::delta()); isPlaying_ && left_ <= 0; left_ += frames[shown_].seconds) {
        if (shown_ + 1 < frames.size()) {
            ++shown_;
        } else {
            atEnd = true;
            if (loops)
                shown_ = 0;
            else
                stop();
        }
    }
    sprite(frames[shown_].sprite);
    // Comes last, so that a listener may start a film again. Several rounds within one step raise
    // it once.
    if (atEnd) ended();
}
