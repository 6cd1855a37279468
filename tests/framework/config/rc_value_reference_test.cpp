/*
 * Checks that a reference gives its own fixed number or the present value of the setting it names,
 * and 0 where the key leads nowhere.
 */
#include "framework/config/rc_value_reference.h"

#include "framework/config/framework_configs.h"

TEST(RcValueReference, IsFixedOrFollowsASetting) {
    EXPECT_EQ(IntRcValueReference(true, 7), 7);
    const IntRcValueReference rate("App_TargetFrameRate");
    EXPECT_EQ(rate, Configs::App->TargetFrameRate);
    Configs::App->TargetFrameRate = 30;
    EXPECT_EQ(rate, 30);
    ConfigCatalog::RemoveConfig<ScriptableAppConfig>();
    EXPECT_EQ(IntRcValueReference("Nonsense"), 0);
    EXPECT_EQ(IntRcValueReference("App_Nonsense"), 0);
    EXPECT_EQ(IntRcValueReference(), 0);
}
