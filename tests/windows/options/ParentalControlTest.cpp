/*
 * Checks the parental control's mails: which addresses and passwords are accepted, what reaches
 * the mail server and when nothing may be sent. The tests run against a mail server of their own,
 * which records visits, logins and mails. Sending goes on in the background, so they wait for an
 * answer or for a visit before they look at the records. Password, address and confirmation code
 * are kept in static settings.
 */
#include "windows/options/ParentalControl.h"

#include <gmock/gmock.h>

#include "core/settings/OptionsStorage.h"
#include "core/text/LanguageWrapper.h"
#include "engine/platform/Preferences.h"
#include "support/MailServer.h"
#include "support/Screen.h"
#include "support/WaitFor.h"

namespace {

class ParentalControlTest : public testing::Test, protected Screen {
 protected:
  ParentalControlTest() { Preferences::Load(); }
  ~ParentalControlTest() override {
    // The settings outlive the fixture, so they are emptied here for the next test.
    OptionsStorage::ParentalControlPassword.Hold("");
    OptionsStorage::ParentalControlEmail.Hold("");
  }
  static bool Await(const Answer<bool>& isSent) {
    // The value is read only once the answer is there. A wait that runs out gives false, just like
    // a mail that was refused.
    return WaitFor([&] { return isSent.IsGiven(); }) && isSent.Value();
  }
  static void AwaitVisits(const MailServer& server, size_t count) {
    // A failed assertion leaves only this helper, not the test that called it, so callers check
    // the number of mails themselves.
    ASSERT_TRUE(WaitFor([&] { return server.Visits() >= count; }));
  }
};

TEST_F(ParentalControlTest, KnowsAnAddress) {
  // Besides common forms these are a numeric host in brackets, a quoted name with dots, a blank
  // and an @ in it, and letters of other scripts on either side. The last one has a top-level
  // domain of 24 letters, the longest that is accepted.
  for (const char* address :
       {"a@b.co", "Mum.And+Dad@Mail.Example.ORG", "o'neil_1@my-host.example", "a@[192.0.2.1]", "\"a..b @\"@example.org",
        "mama@пример.рф", "a@bücher.example", "a@例え.テスト", "jürgen@example.org", "a@b.abcdefghijklmnopqrstuvwx"}) {
    EXPECT_TRUE(ParentalControl::IsEmailvalid(address)) << address;
  }
  // clang-format off
  for (const char* address : {
           "", "a", "a@", "@b.co", "a@localhost", "a..b@c.co", ".a@b.co", "a.@b.co", "a_@b.co", "a b@c.co", "a@b@c.co",
           "a@b.c", "a@b..co", "a@.co", "a@b.co.", "a@-b.co", "a@b.c-", "a@b.c_o", "a@b c.co", "a@[1.2.3]",
           "a@[1.2.3.4444]", "a@[1.2.3.4", "\"\"@b.co", "\"a\\\"@b.co", "\"a@b.co", "a@b.abcdefghijklmnopqrstuvwxy",
           "\"a\r\nRCPT TO:<c@d.co>\"@b.co", "a@b.co\n", "a@\xff.co"}) {
    // With 25 letters the top-level domain is too long. A line break is refused even inside
    // quotes, because it would end the SMTP command and turn the rest into a command of its own.
    EXPECT_FALSE(ParentalControl::IsEmailvalid(address)) << address;
  }
  // clang-format on
}

TEST_F(ParentalControlTest, CountsThePasswordInSignsNotBytes) {
  // Three Cyrillic letters take six bytes in UTF-8, so a count of bytes would let this word pass
  // the minimum of four.
  EXPECT_FALSE(ParentalControl::IsLongEnough("дом"));
  EXPECT_TRUE(ParentalControl::IsLongEnough("дома"));
}

TEST_F(ParentalControlTest, TheReminderArrivesInThePlayersLanguage) {
  MailServer server;
  LanguageWrapper::SwitchLanguage("ru");
  // The password looks like markup and a placeholder, and must not be treated as either when it is
  // put into the translated text.
  OptionsStorage::ParentalControlPassword.Set("[u]{0}пароль");
  ParentalControl::SendPasswordToEmail();  // to nobody
  OptionsStorage::ParentalControlEmail.Set("mama@пример.рф");
  ParentalControl::SendPasswordToEmail();
  AwaitVisits(server, 1);

  ASSERT_EQ(server.Mails().size(), 1u);
  const MailServer::Received mail = server.Mails()[0];
  EXPECT_EQ(mail.from, "game@tarnwick.example");
  // The Cyrillic domain travels in its ASCII form, Punycode, while the part before the @ stays as
  // it is.
  EXPECT_EQ(mail.to, "mama@xn--e1afmkfd.xn--p1ai");
  EXPECT_EQ(mail.subject, Term("ParentaControl_EMAIL_SUBJECT", "Tarnwick").Text());
  EXPECT_THAT(mail.body, testing::HasSubstr("[u]{0}пароль"));
}

TEST_F(ParentalControlTest, AnyTextArrivesAsItIs) {
  MailServer server;
  const Mail mail{.from = "game@tarnwick.example",
                  .to = "\"a b\"@example.org",
                  .subject = "保護者による制限のパスワードをお知らせします。どうぞご確認ください",
                  .body = std::string(300, 'x') + "\r\n.\r\nQUIT"};
  ParentalControl::SendEmail(mail);
  AwaitVisits(server, 1);
  ASSERT_EQ(server.Mails().size(), 1u);
  EXPECT_EQ(server.Mails()[0].to, mail.to);
  EXPECT_EQ(server.Mails()[0].subject, mail.subject);
  EXPECT_EQ(server.Mails()[0].body, mail.body);
}

TEST_F(ParentalControlTest, AsksForNoticesWhereTheyAreOffered) {
  MailServer server(MailServer::OffersNotices);
  EXPECT_TRUE(Await(ParentalControl::SendConfirmationCode("mum+game@example.org")));
  ASSERT_EQ(server.Mails().size(), 1u);
  EXPECT_EQ(server.Mails()[0].to, "mum+game@example.org");
  EXPECT_EQ(server.Mails()[0].notices, "SUCCESS,FAILURE");
  EXPECT_EQ(server.Mails()[0].body, "Your code is " + OptionsStorage::ConfirmEmailCode());
}

TEST_F(ParentalControlTest, TellsNothingToAServerThatItCannotTrust) {
  for (const char* kind : {MailServer::Untrusted, MailServer::OfAnotherHost, MailServer::WithoutTls}) {
    MailServer server(kind);
    const Answer<bool> isSent = ParentalControl::SendConfirmationCode("mum@example.org");
    EXPECT_FALSE(Await(isSent)) << kind;
    // The connection is checked before the login, so neither the account's password nor the mail
    // leaves the game.
    EXPECT_EQ(server.Logins(), 0u) << kind;
    EXPECT_TRUE(server.Mails().empty()) << kind;
  }
}

TEST_F(ParentalControlTest, WithoutAnAccountThereIsACodeButNobodyGetsIt) {
  // Emptied first, so that a code found afterwards must be a new one, from 1000 to 9999.
  OptionsStorage::ConfirmEmailCode.Set("");
  const Answer<bool> isSent = ParentalControl::SendConfirmationCode("mum@example.org");
  // No server runs here and nothing is waited for: the refusal has to be there as soon as the call
  // returns.
  EXPECT_TRUE(isSent.IsGiven() && !isSent.Value());
  EXPECT_THAT(OptionsStorage::ConfirmEmailCode(), testing::MatchesRegex("[1-9][0-9]{3}"));
}

}  // namespace
