/*
 * Converts points to polar form and back, in three dimensions and in two.
 */
#include "framework/helpers/polar_vector.h"

TEST(PolarVector, LeadsBackToItsPointAlsoOnTheAxes) {
    // The origin has no angle, and {0, 0, -2} falls on it in two dimensions.
    for (const Vector3 p : {Vector3{}, Vector3{0, 0, -2}, Vector3{-3, 0, 0}, Vector3{1, -2, 3}}) {
        EXPECT_LT(distance(PolarVector3::FromCartesian(p.x, p.y, p.z).ToCartesian(), p), 1e-5f);
        EXPECT_LT(distance(PolarVector2::FromCartesian(p.x, p.y).ToCartesian(), p.xy()), 1e-5f);
    }
}
