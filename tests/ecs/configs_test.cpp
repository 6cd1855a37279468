/*
 * Each access to a config asks the installed source anew, so another object behind the source
 * shows at once, and a null answer ends in a std::runtime_error.
 */
#include "ecs/configs.h"

class IBombConfig {
public:
    virtual int Radius() const = 0;
};

TEST(Configs, ComeFromWhoeverKeepsThemNow) {
    struct Bomb : IBombConfig {
        explicit Bomb(int radius) : radius(radius) {}
        int Radius() const override { return radius; }
        int radius;
    };
    Bomb small(1), large(5);
    IBombConfig* current = &small;
    Configs::source(
        [&](std::string_view interface) { return interface == "IBombConfig" ? current : nullptr; });
    EXPECT_EQ(1, Configs::Bomb().Radius());
    current = &large;
    EXPECT_EQ(5, Configs::Bomb().Radius());
    EXPECT_THROW(Configs::Coin(), std::runtime_error);
    // The source captures locals by reference, so it goes before they do.
    Configs::source(nullptr);
}
