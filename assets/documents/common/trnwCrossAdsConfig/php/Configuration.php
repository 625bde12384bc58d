<!-- The tiles in the main menu's corner: see src/services/promotion/CrossAdsConfiguration.h.
     The build paints island.png and puts it beside the folder of this file. -->
<configuration builtInURL="{web}/site/">
  <builtInAds>
    <name>Build</name>
    <name>Multiplayer</name>
    <name>PVP</name>
  </builtInAds>
  <ad id="1">
    <url>{web}/site/updates</url>
    <imageURL>{web}/trnwCrossAdsConfig/island.png</imageURL>
    <label x="0" y="-56" rotationZ="8" width="176" height="40" fontSize="32" maxLines="1" align="Center" effect="Outline">
      <color><r>242</r><g>179</g><b>61</b><a>255</a></color>
      <text languageCode="EN">What's new?</text>
      <text languageCode="de">Was gibt's Neues?</text>
    </label>
  </ad>
</configuration>
