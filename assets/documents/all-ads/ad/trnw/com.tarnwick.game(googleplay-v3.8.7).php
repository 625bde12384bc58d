<!-- Every kind of ad at every place, from the first start on. src/services/ads/AdsConfiguration.h explains these rules. -->
<services bannerBackgroundColor="FF141721" bannerStartFrom="0" fullscreenStartFrom="0" fullscreenCooldown="60">
  <service type="Banner">
    <name>mediation</name><weight>100</weight><id>top-house</id>
    <loc name="MainMenu"/>
    <loc name="Options"/>
    <loc name="Help"/>
    <loc name="SelectWorld"/>
    <loc name="CreateWorld"/>
    <loc name="ProgressBar"/>
    <loc name="HUDCreative"/>
    <loc name="HUDSurvival"/>
    <loc name="HUDMultiplayer"/>
    <loc name="MultiplayerSelectMap"/>
    <loc name="PlayersList"/>
    <loc name="UploadWorld"/>
    <loc name="SearchWorld"/>
    <loc name="Inventory"/>
    <loc name="Craft"/>
    <loc name="Armor"/>
    <loc name="Furnace"/>
    <loc name="Chest"/>
    <loc name="GameMenu"/>
  </service>
  <service type="Fullscreen">
    <name>mediation</name><weight>100</weight><id>house</id>
    <loc name="MainMenu"/>
    <loc name="Options"/>
    <loc name="Help"/>
    <loc name="SelectWorld"/>
    <loc name="CreateWorld"/>
    <loc name="ProgressBar"/>
    <loc name="HUDCreative"/>
    <loc name="HUDSurvival"/>
    <loc name="HUDMultiplayer"/>
    <loc name="MultiplayerSelectMap"/>
    <loc name="PlayersList"/>
    <loc name="UploadWorld"/>
    <loc name="SearchWorld"/>
    <loc name="Inventory"/>
    <loc name="Craft"/>
    <loc name="Armor"/>
    <loc name="Furnace"/>
    <loc name="Chest"/>
    <loc name="GameMenu"/>
  </service>
  <service type="Rewarded">
    <name>mediation</name><weight>100</weight><id>house</id>
  </service>
</services>
