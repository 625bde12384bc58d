<!-- No ad that the player has not asked for. src/services/ads/AdsConfiguration.h explains these rules. -->
<services bannerBackgroundColor="00000000">
  <service type="Rewarded">
    <name>mediation</name><weight>100</weight><id>house</id>
  </service>
</services>
