/*
 * Checks when sign-in is offered and what a finished sign-in leaves behind. The offer depends on
 * the platform, the stored player data and the sign-in state, which the tests set directly.
 * Authentication starts a request that the scripted service answers, and the outcome reaches
 * subscribers after Frames.
 */
#include "services/platform/SocialAuth.h"

#include "core/log/LogContainer.h"
#include "support/ServicesTest.h"

using SocialAuthTest = ServicesTest;

TEST_F(SocialAuthTest, IsOfferedOnIosToNewPlayers) {
  using enum Device::Platform;
  struct Case {
    Device::Platform platform;
    std::string name;
    bool isFirstStart;
    std::string purchases;
    bool isOffered;
  };
  // On iOS a stored name blocks the offer unless this is the first start without purchases.
  // Without a name, the offer stands even on a later start.
  for (const Case& one : std::vector<Case>{{Android, "", true, "", false},
                                           {Ios, "Ada", false, "", false},
                                           {Ios, "Ada", true, "compass", false},
                                           {Ios, "Ada", true, "", true},
                                           {Ios, "", false, "", true}}) {
    Device::Set({.platform = one.platform});
    OptionsStorage::PlayerName.Hold(one.name);
    OptionsStorage::IsApplicationStartedFirstTime = one.isFirstStart;
    OptionsStorage::Purchases.Hold(one.purchases);
    EXPECT_EQ(SocialAuth::CanAuthenticate(), one.isOffered) << one.name << one.isFirstStart << one.purchases;
  }
  // The last case would still be offered, so the refusal below comes from the signed-in state
  // alone.
  phone.signIn->user.isAuthenticated = true;
  EXPECT_FALSE(SocialAuth::CanAuthenticate());
}

TEST_F(SocialAuthTest, ASignedInUserIsKnownByAnIdThatIsNotLogged) {
  LogEverything();
  std::vector<bool> outcomes;
  Subscription completed =
      SocialAuth::AuthenticateCompleted.Subscribe([&](bool success) { outcomes.push_back(success); });
  for (bool success : {false, true}) {
    SocialAuth::Authenticate();
    phone.signIn->Answer({.isAuthenticated = success, .id = "G:1815", .name = "Ada"});
    Frames();
    // A failed answer carries the same id, but it must not become the device id.
    EXPECT_EQ(OptionsStorage::DeviceId() == "G:1815", success);
  }
  // The user is signed in after the second round, so this call neither asks the service nor adds a
  // third outcome.
  SocialAuth::Authenticate();
  EXPECT_FALSE(phone.signIn->asking);
  EXPECT_THAT(outcomes, testing::ElementsAre(false, true));
  EXPECT_THAT(LogContainer::Dump(), testing::HasSubstr("Id: ********; State: ; Name: Ada; Underage: False"));
}
