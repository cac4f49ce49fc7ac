/*
 * Shows the time left on an expiring item or hides itself, in a single SetData call measured
 * against ServerClock.
 */
namespace Zorv.Ui;

/// <summary>How long a thing can still be used. Drawn once; it doesn't tick.</summary>
public sealed class UIAssetCard_ExpirationTimer : Behaviour
{
    [Bind(Optional = true)] public Widget? backgroundImage;
    [Bind(Optional = true)] public Label? timeLabel;
    public Color daysColor = new(42 / 255f, 64 / 255f, 90 / 255f), hoursColor = new(235 / 255f, 86 / 255f, 145 / 255f);

    public void SetData(ParcelType parcelType, long parcelId)
    {
        // Other parcel types and unknown items keep this value, which makes the time left negative
        // and so hides the timer.
        var limit = DateTime.MinValue;
        if (parcelType == ParcelType.Item && DataManager.Need<ItemData>().TryGetData(parcelId, out var item))
            TimeService.TryParse(item.ExpirationDateTime, out limit);
        var left = limit - ServerClock.Now;
        var isShown = left >= TimeSpan.Zero && !UIService.IsEndless(limit);
        SceneObject.SetActive(isShown);
        if (!isShown)
            return;
        // 30 hours left gives the days colour, 20 hours the hours colour.
        if (backgroundImage != null)
            backgroundImage.Color = left.TotalDays >= 1 ? daysColor : hoursColor;
        // Under one hour a localized text without the computed time is shown.
        if (timeLabel != null)
            timeLabel.Text = left.TotalHours >= 1 ? UIService.GetRemainTimeText(left)
                : DataManager.Get<LocalizeData>()?.GetText("UI_Common_Date_Text_Minute_Shorten") ?? "";
    }
}
