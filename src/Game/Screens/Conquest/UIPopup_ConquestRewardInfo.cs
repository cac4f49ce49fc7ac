/*
 * Fills the popup about the next settlement in a single `SetData` call, which puts the event's own
 * words for tile and erosion into the shared texts; `Sample` feeds it fixed figures.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>What the next settlement pays, and for how much land.</summary>
public sealed class UIPopup_ConquestRewardInfo : UIBase
{
    [Bind] public Picture rewardTexture = null!;
    [Bind]
    public Label rewardAmount = null!, rewardTileTitleLabel = null!, rewardTileCountLabel = null!, erodedTileTitleLabel = null!,
        erodedTileCountLabel = null!, tipText = null!;
    [Bind] public SceneObject erodedTiles = null!;

    public void SetData(ConquestEventExcel row, List<ParcelInfo>? parcelInfos, int rewardedTileCount, int erodedTileCount)
    {
        // Only the first parcel is shown. A null or empty list fails the pattern and falls back to
        // zero gold, so there is still a parcel to draw.
        var reward = parcelInfos is [var first, ..] ? first : new ParcelInfo(CurrencyTypes.Gold, 0);
        UIService.SetParcelTexture(rewardTexture, null, reward, out var shown);
        // Uses the amount of the parcel that SetParcelTexture hands back, with grouped digits:
        // 1900 reads as x1,900.
        rewardAmount.Text = string.Create(CultureInfo.InvariantCulture, $"x{shown.Amount:N0}");
        var tile = ScreenLooks.Localize(row.LocalizeTile);
        rewardTileTitleLabel.Text = ScreenLooks.Localize("UI_CONQUESTCALCULATE_LIST_TEXT", tile);
        rewardTileCountLabel.Text = ScreenLooks.Localize("UI_CONQUESTCALCULATE_LIST_LIST1_TEXT", rewardedTileCount);
        // The event decides this, not the count, so an event with erosion shows its line even for
        // 0 eroded tiles.
        erodedTiles.SetActive(row.UseErosion);
        erodedTileTitleLabel.Text = ScreenLooks.Localize("UI_CONQUESTCALCULATE_LIST_REDUCTION_TEXT", ScreenLooks.Localize(row.LocalizeErosions), tile);
        erodedTileCountLabel.Text = ScreenLooks.Localize("UI_CONQUESTCALCULATE_LIST_LIST1_TEXT", erodedTileCount);
        tipText.Text = ScreenLooks.Localize("UI_CONQUESTCALCULATE_TIP_TEXT", tile);
    }

    public override void Sample()
    {
        DataManager.Need<ConquestData>().TryGetConquestEventExcel(UIConquest.SampleTile(ConquestTileType.Base).ConquestTileExcel.EventId, out var row);
        SetData(row, [new ParcelInfo(CurrencyTypes.Gold, 1900)], 8, 0);
    }
}
