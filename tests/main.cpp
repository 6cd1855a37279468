// What tests save goes to a folder of their own, and with them.
struct SavedByTests : testing::Environment {
    const std::string folder = testing::TempDir() + "saved-by-tests-" + std::to_string(::getpid());
    void SetUp() override { Files::folder(folder); }
    void TearDown() override { std::filesystem::remove_all(folder); }
};

int main(int count, char** arguments) {
    testing::InitGoogleMock(&count, arguments);
    testing::AddGlobalTestEnvironment(new SavedByTests);
    return RUN_ALL_TESTS();
}
