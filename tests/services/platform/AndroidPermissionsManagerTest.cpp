/*
 * Walks the storage permission from explanation to request to answer, with a scripted system in
 * place of Android. Button presses and answers come from other threads, and their effects are
 * expected only after Frames has run on the test's thread.
 */
#include "services/platform/AndroidPermissionsManager.h"

#include <thread>

#include "core/text/LanguageWrapper.h"
#include "support/ServicesTest.h"

using namespace AndroidPermissionsManager;
using AndroidPermissionsManagerTest = ServicesTest;

TEST_F(AndroidPermissionsManagerTest, ExplainsThenAsksAndAnswersOnTheMainThread) {
  ScriptedPermissions& system = *phone.permissions;
  std::string heard;
  Subscription granted = PermissionGranted.Subscribe([&] { heard += "granted "; });
  Subscription denied = PermissionDenied.Subscribe([&] { heard += "denied "; });
  EXPECT_FALSE(IsStoragePermissionGranted());

  // French has no text here and falls back to the English one.
  for (const auto& [language, beginning] : {std::pair{"de", "Bitte"}, {"fr", "Please"}, {"en", "Please"}}) {
    LanguageWrapper::SwitchLanguage(language);
    ShowStoragePermissionDialogWindow();
    EXPECT_THAT(system.alert, testing::StartsWith(beginning));
  }
  EXPECT_TRUE(system.requested.empty());
  // Joining first means the press is complete before Frames delivers the request.
  std::thread(system.pressButton).join();
  Frames();
  EXPECT_THAT(system.requested, testing::ElementsAre(StoragePermission));

  for (bool isGranted : {false, true}) std::thread(system.answer, system.requested[0], isGranted).join();
  // Both answers have arrived by now, yet subscribers must hear nothing until the next frame, and
  // then in the order given.
  EXPECT_EQ(heard, "");
  Frames();
  EXPECT_EQ(heard, "denied granted ");
}

TEST_F(AndroidPermissionsManagerTest, ABrokenCheckCountsAsGranted) {
  phone.permissions->isBroken = true;
  EXPECT_TRUE(IsStoragePermissionGranted());
  EXPECT_NO_THROW(ShowStoragePermissionDialogWindow());
  EXPECT_NO_THROW(RequestStoragePermission());
}
