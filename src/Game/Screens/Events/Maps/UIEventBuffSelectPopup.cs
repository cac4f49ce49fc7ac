/*
 * Makes the player choose one buff of a group on an event map, and hands the updated save back to
 * the map. Initialize fills the slots and keeps the callback, OnOpened selects the first tab, and
 * the select button sends the buff at the current tab to the server. Only an answer with a save
 * closes the popup and calls back.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>On an event's map the player takes one of three: a help, another, or a trial that raises a coin. The map waits for it.</summary>
public sealed class UIEventBuffSelectPopup : UIBase
{
    [Bind] public IntTabController buffTabController = null!;
    [Bind] public ZorvButton selectButton = null!;
    [Bind] public Label buffTitle = null!;
    [Bind] public UIEventBuffSelectItem[] uiEventBuffSelectItem = [];

    private EventContentBuffGroupData buffGroupData = null!;
    private Action<EventContentMainStageSaveDB>? chosen;

    protected override void OnCreate()
    {
        base.OnCreate();
        // The tab number is used directly as index into the group's buffs, so tabs, slots and
        // buffs must keep the same order.
        selectButton.onClick.Add(() => NetworkTaskManager.Send(
            new EventContentSelectBuffNetworkTask { SelectedBuffId = buffGroupData.BuffDatas[buffTabController.Current].BuffId }, task =>
            {
                // Without a save in the answer the popup stays open, and the player can choose
                // again.
                if (task.Response?.SaveDataDB is not EventContentMainStageSaveDB save)
                    return;
                // Closed before the callback, so the map goes on with the popup already dismissed.
                UIManager.Instance.Close(this);
                chosen?.Invoke(save);
            }));
    }

    public void Initialize(EventContentMainStageSaveDB saveDB, EventContentBuffGroupData data, Action<EventContentMainStageSaveDB> chosen)
    {
        (buffGroupData, this.chosen) = (data, chosen);
        buffTitle.Text = ScreenLooks.Localize(data.BuffGroupNameLocalizeCodeId);
        var events = DataManager.Need<EventContentData>();
        // Finds the coin in two steps: the map's debuff reward names an item type, and the event's
        // currency table turns that into an item. If either is missing the coin is 0, which stands
        // for no coin.
        var coin = events.TryGetDebuffRewardExcel(data.EventContentId, saveDB.StageUniqueId, out var row)
            && events.TryGetEventCurrencyItemExcel(data.EventContentId, row.EventContentItemType, out var item) ? item.Id : 0;
        for (var i = 0; i < uiEventBuffSelectItem.Length; i++)
        {
            // Slots beyond the number of buffs are hidden.
            uiEventBuffSelectItem[i].SceneObject.SetActive(i < data.BuffDatas.Count);
            // The reward row may be empty after a failed lookup; it then counts as 0 and gives
            // "+0%". Otherwise 1550 is divided to 15.5 and, not being a whole percent, written
            // with two places.
            if (i < data.BuffDatas.Count)
                uiEventBuffSelectItem[i].SetBuffSelectItem(data.BuffDatas[i], coin, Percent(row.IsEmpty ? 0 : row.RewardPercentage));
        }
    }

    /// <summary>Of hundredths: +15%, +15.50%, +15.05%.</summary>
    internal static string Percent(long hundredths) =>
        $"+{(hundredths / 100m).ToString(hundredths % 100 == 0 ? "0" : "0.00", CultureInfo.InvariantCulture)}%";

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Sets a valid tab before the select button can use it as an index.
        buffTabController.SetTab(0);
    }

    /// <summary>The map can't go on without a choice.</summary>
    public override void OnAndroidBackButton()
    {
    }

    public override void SampleLoading()
    {
        if (SampleEvent.Season(EventContentType.Stage) is { EventContentId: var id } && SampleEvent.MapOf(id) is EventContentStageInfo map
            && DataManager.Need<EventContentData>().TryGetBuffGroupData(id, map.UniqueId, 1, out var group))
            Initialize(new() { StageUniqueId = map.UniqueId }, group, static _ => { });
    }
}

public sealed class UIEventBuffSelectItem : Behaviour
{
    [Bind] public Picture selectBuffIcon = null!;
    [Bind] public Label buffName = null!, buffDetail = null!, dBuffPoint = null!;
    [Bind] public Sprite dBuffPointIcon = null!;
    [Bind] public SceneObject dBuffRoot = null!;

    /// <summary>Only a trial pays.</summary>
    public void SetBuffSelectItem(EventContentBuffData data, long coin, string bonus)
    {
        UIService.SetUITexture(selectBuffIcon, data.BuffDescriptionIconPath != "" ? data.BuffDescriptionIconPath : data.IconPath, "");
        buffName.Text = ScreenLooks.Localize(data.BuffNameLocalizeCodeId);
        buffDetail.Text = ScreenLooks.Localize(data.BuffDescriptionLocalizeCodeId);
        // Shown for debuffs only, and only with a known coin. The bonus text is set regardless,
        // but stays hidden with its root.
        dBuffRoot.SetActive(!data.IsBuff && coin != 0);
        dBuffPoint.Text = bonus;
        if (coin != 0)
            UIService.SetItemSprite(dBuffPointIcon, coin);
    }
}
