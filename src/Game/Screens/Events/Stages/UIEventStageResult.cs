/*
 * Shows, coin by coin, what a stage paid and what was added to it, and opens a breakdown on
 * request. Static helpers let a caller judge beforehand whether the screen is worth showing and
 * which team members bring a bonus. SetData then fills one slot for each coin found among the
 * rewards and reports whether there was any. A slot keeps the values it was given and raises
 * DetailButtonClicked with itself, and the screen passes it on to the detail popup, which works
 * out the percentages from those values and the event tables. The OK button runs the caller's
 * action, or closes the screen if there is none.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>An event's coins after a battle: what the stage pays, and what the students have added.</summary>
public sealed class UIEventStageResult : UIBase
{
    [Bind] public Picture eventBannerTexture = null!;
    [Bind] public Flow rewardSlotListGrid = null!;
    [Bind] public UIEventStageResultRewardSlot[] rewardSlots = [];
    [Bind] public ZorvButton okButton = null!;
    [Bind] public UIEventStageResultRewardDetailPopup rewardDetailPopup = null!;

    /// <summary>
    /// Set by SetData and needed again when a slot's details are opened.
    /// </summary>
    private EventContentStageInfo stageInfo = null!;
    private Action? okAction;

    private static EventContentData Events => DataManager.Need<EventContentData>();

    protected override void OnCreate()
    {
        base.OnCreate();
        okButton.onClick.Add(OnClickOkButton);
        foreach (var slot in rewardSlots)
            slot.DetailButtonClicked += OnDetailButtonClicked;
    }

    /// <summary>Where no student raises what a stage pays, there is nothing to tell.</summary>
    public static bool IsWorthShowing(EventContentStageInfo stage, List<ParcelInfo>? rewards) =>
        (Events.HasCharacterBonus(stage.EventContentId) || Events.HasBuffGroup(stage.EventContentId))
        && CoinsOf(stage.EventContentId).Any(coin => Find(rewards, coin.Item.Id) != null);

    /// <summary>
    /// Sorted by type, so the slots keep the same order from battle to battle. A type without an
    /// item in this event is left out.
    /// </summary>
    private static IEnumerable<(EventContentItemType Type, ItemExcel Item)> CoinsOf(long eventContentId)
    {
        foreach (var type in Events.GetEventCurrencyItemTypesByEventContentId(eventContentId).Order())
            if (Events.TryGetEventCurrencyItemExcel(eventContentId, type, out var item))
                yield return (type, item);
    }

    /// <summary>
    /// Compares type and id together, since a parcel of another type could bear the same id. No
    /// list is treated like a list without the coin.
    /// </summary>
    private static ParcelInfo? Find(List<ParcelInfo>? parcels, long itemId) =>
        parcels?.Find(parcel => parcel.Key == new ParcelKeyPair(ParcelType.Item, itemId));

    /// <summary>By their places in the team.</summary>
    public static IEnumerable<long> MembersOf(long teamNumber) => teamNumber > 0
        && ZorvAccount.Instance.EchelonInfo.TryGetEchelon(EchelonType.EventContent, teamNumber, out var team)
            ? team.DB?.AllCharacterServerIds ?? [] : [];

    /// <summary>Those that bring more in the stage's event.</summary>
    public static List<long> FindBonusCharacters(EventContentStageInfo stage, IEnumerable<long> serverIds) => [.. serverIds
        .Select(static id => ZorvAccount.Instance.CharacterInventory.Find(id)?.UniqueId ?? 0)
        .Where(id => Events.TryGetCharacterBonusExcel(stage.EventContentId, id, out _))];

    /// <summary>False when there is nothing to show.</summary>
    public bool SetData(EventContentStageInfo stageInfo, List<ParcelInfo>? rewardList, List<ParcelInfo>? bonusRewardList,
        List<long>? debuffIdList, List<long> bonusCharacterIdList, Action? okAction)
    {
        this.stageInfo = stageInfo;
        this.okAction = okAction;
        var id = stageInfo.EventContentId;
        var count = 0;
        // Without a stage season the count stays 0, so the slots are hidden and the result is
        // false.
        if (Events.TryGetSeasonInfo(id, EventContentType.Stage, out var season))
        {
            eventBannerTexture.SetTexture($"{season.MainBannerImagePath}_{GameSetting.Language}", "");
            // Null when the stage has no debuff reward; the comparison below is then false for
            // every coin.
            EventContentItemType? raisedByDebuffs =
                Events.TryGetDebuffRewardExcel(id, stageInfo.UniqueId, out var debuff) ? debuff.EventContentItemType : null;
            foreach (var (type, item) in CoinsOf(id))
            {
                // Count moves on for coins that were paid, so the slots fill without gaps. If the
                // second of three coins is missing, the third takes slot 1. Once the slots are
                // full, further coins are passed over.
                if (count == rewardSlots.Length || Find(rewardList, item.Id) is not ParcelInfo reward)
                    continue;
                var bonus = Find(bonusRewardList, item.Id)?.Amount ?? 0;
                // Counts as 0 where no record is found. The comparison is strict: against a best
                // of 40, a bonus of 41 gets the tag and one of 40 doesn't.
                var best = ZorvAccount.Instance.EventContentInfo.FindBonusReward(stageInfo, reward.Key)?.BonusParcelInfo?.Amount ?? 0;
                // The debuffs go to the one coin type they raise, and the characters are narrowed
                // to those with a share in this coin, so the popup can count both lists as they
                // are.
                rewardSlots[count].SetData(best < bonus, reward, bonus, raisedByDebuffs == type ? debuffIdList : null,
                    bonusCharacterIdList.FindAll(character => ShareOf(id, character, type) > 0));
                count++;
            }
        }
        for (var i = 0; i < rewardSlots.Length; i++)
            rewardSlots[i].SceneObject.SetActive(i < count);
        rewardSlotListGrid.Arrange();
        return count > 0;
    }

    /// <summary>
    /// Adds up all entries of the type, since one row may name it more than once. Entries of 10 and
    /// 15 for this type and 5 for another give 25. A character without a row gives 0.
    /// </summary>
    public static long ShareOf(long eventContentId, long characterId, EventContentItemType type)
    {
        if (!Events.TryGetCharacterBonusExcel(eventContentId, characterId, out var row))
            return 0;
        var share = 0L;
        for (var i = 0; i < row.EventContentItemTypeLength; i++)
            share += row.EventContentItemType(i) == type ? row.BonusPercentage(i) : 0;
        return share;
    }

    private void OnDetailButtonClicked(UIEventStageResultRewardSlot slot)
    {
        var id = stageInfo.EventContentId;
        // An event with neither kind of bonus has nothing to break down, so the click does
        // nothing.
        if (!Events.HasCharacterBonus(id) && !Events.HasBuffGroup(id))
            return;
        rewardDetailPopup.SceneObject.SetActive(true);
        rewardDetailPopup.SetData(id, stageInfo.UniqueId, slot);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // The popup may have been left open and the OK button hidden by the last use, so both are
        // put back.
        rewardDetailPopup.SceneObject.SetActive(false);
        okButton.SceneObject.SetActive(true);
    }

    private void OnClickOkButton()
    {
        // Taken out and cleared before it is called, so that one SetData leads to one run of the
        // action at most. Hiding the button keeps a second tap away as well.
        var go = okAction;
        okAction = null;
        okButton.SceneObject.SetActive(false);
        if (go == null)
            UIManager.Instance.Close(this);
        else
            go();
    }

    public override void OnAndroidBackButton()
    {
        // The back key closes the popup first and leaves the screen open. Otherwise it acts as the
        // OK button, but not before the opening animation has ended.
        if (rewardDetailPopup.SceneObject.ActiveSelf)
            rewardDetailPopup.SceneObject.SetActive(false);
        else if (IsAnimationEnd)
            OnClickOkButton();
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        if (SampleEvent.Season(EventContentType.Stage) is not EventContentSeasonInfo season)
            return;
        // The sample needs a stage with at least three rewards; First throws if the event has
        // none.
        var stage = Events.StageInfos.First(info => info.EventContentId == season.EventContentId && info.StageReward is { Count: > 2 });
        SetData(stage, [.. stage.StageReward!.Select(static reward => reward.Parcel)],
            [.. stage.StageReward!.Select(static reward => new ParcelInfo(reward.Parcel.Key, reward.Parcel.Amount / 4))], null,
            Events.TryGetCharacterBonusExcels(season.EventContentId, out var rows) ? [.. rows.Select(static row => row.CharacterId)] : [], null);
    }
}

/// <summary>One coin.</summary>
public sealed class UIEventStageResultRewardSlot : Behaviour
{
    [Bind] public SceneObject bestRecordTagRoot = null!;
    [Bind] public Label rewardNameLabel = null!, rewardAmountLabel = null!, rewardTotalAmountLabel = null!;
    [Bind] public Picture rewardIconTexture = null!;
    [Bind] public ZorvButton detailButton = null!;

    public ParcelInfo RewardParcelInfo { get; private set; } = null!;

    public long BonusAmount { get; private set; }

    /// <summary>
    /// Null when debuffs don't raise this coin; the popup reads that as an empty list.
    /// </summary>
    public List<long>? DebuffIdList { get; private set; }

    public List<long>? BonusCharacterIdList { get; private set; }

    public event Action<UIEventStageResultRewardSlot>? DetailButtonClicked;

    /// <summary>
    /// This format groups the digits, so 1234567 becomes 1,234,567, but it writes nothing at all
    /// for 0.
    /// </summary>
    private static string Number(long amount) => amount.ToString("#,#", CultureInfo.InvariantCulture);

    protected override void OnCreate() => detailButton.onClick.Add(() => DetailButtonClicked?.Invoke(this));

    public void SetData(bool bestRecordUpdated, ParcelInfo rewardParcelInfo, long bonusAmount, List<long>? debuffIdList,
        List<long>? bonusCharacterIdList)
    {
        // Kept because the detail popup reads them from the slot later, when the button is
        // clicked.
        RewardParcelInfo = rewardParcelInfo;
        BonusAmount = bonusAmount;
        DebuffIdList = debuffIdList;
        BonusCharacterIdList = bonusCharacterIdList;
        bestRecordTagRoot.SetActive(bestRecordUpdated);
        ShopIcons.Show(rewardIconTexture, rewardParcelInfo.Key);
        rewardNameLabel.Text = DataManager.Need<LocalizeEtcData>().GetName(rewardParcelInfo);
        // Without a bonus the amount stands alone. With 1200 and a bonus of 300 the text names
        // both, the bonus in colour, and the total below reads 1,500.
        rewardAmountLabel.Text = bonusAmount < 1 ? Number(rewardParcelInfo.Amount)
            : ScreenLooks.Localize("UI_Event_Bonus_Won", Number(rewardParcelInfo.Amount), $"[c][007eff]{Number(bonusAmount)}[/c]");
        rewardTotalAmountLabel.Text = Number(rewardParcelInfo.Amount + bonusAmount);
    }
}

/// <summary>Where the additional coins come from.</summary>
public sealed class UIEventStageResultRewardDetailPopup : Behaviour
{
    [Bind] public ZorvButton closeButton = null!;
    [Bind] public Picture rewardIconTexture = null!;
    [Bind] public Label rewardAmountLabel = null!, characterBonusPercentageLabel = null!, debuffBonusPercentageLabel = null!;
    [Bind]
    public SceneObject characterBonusRoot = null!, debuffBonusRoot = null!, bonusCharacterListEmptyMarkRoot = null!,
        debuffListEmptyMarkRoot = null!;
    [Bind] public UIEventRewardDetailPopupBonusCharacterItem[] bonusCharacters = [];
    [Bind] public UIEventRewardDetailPopupDebuffItem[] debuffs = [];

    /// <summary>
    /// Hides the popup without clearing it; the next SetData writes over what it showed.
    /// </summary>
    protected override void OnCreate() => closeButton.onClick.Add(() => SceneObject.SetActive(false));

    public void SetData(long eventContentId, long stageUniqueId, UIEventStageResultRewardSlot slot)
    {
        var events = DataManager.Need<EventContentData>();
        ShopIcons.Show(rewardIconTexture, slot.RewardParcelInfo.Key);
        rewardAmountLabel.Text = string.Create(CultureInfo.InvariantCulture, $"x{slot.RewardParcelInfo.Amount:N0}");
        characterBonusRoot.SetActive(events.HasCharacterBonus(eventContentId));
        debuffBonusRoot.SetActive(events.HasBuffGroup(eventContentId));
        // The slot knows its item but not the coin type, which ShareOf needs, so the type is
        // looked up again by item id.
        var coin = events.GetEventCurrencyItemTypesByEventContentId(eventContentId).FirstOrDefault(type =>
            events.TryGetEventCurrencyItemExcel(eventContentId, type, out var item) && item.Id == slot.RewardParcelInfo.Key.Id);
        var characters = slot.BonusCharacterIdList ?? [];
        Fill(bonusCharacters, characters, static (item, id) => item.SetData(id));
        bonusCharacterListEmptyMarkRoot.SetActive(characters.Count == 0);
        // Two characters with shares of 10 and 15 give 25. The sum runs over the whole list,
        // including characters for whom there was no item left to draw.
        characterBonusPercentageLabel.Text =
            UIEventBonusChar.Percent(characters.Sum(id => UIEventStageResult.ShareOf(eventContentId, id, coin)));
        var taken = slot.DebuffIdList ?? [];
        Fill(debuffs, taken, static (item, id) => item.SetData(id));
        debuffListEmptyMarkRoot.SetActive(taken.Count == 0);
        // Each debuff taken counts the same: three at 5 make 15. Without a reward row for the
        // stage it is 0.
        debuffBonusPercentageLabel.Text = UIEventBonusChar.Percent(
            events.TryGetDebuffRewardExcel(eventContentId, stageUniqueId, out var row) ? row.RewardPercentage * taken.Count : 0);
    }

    private static void Fill<T>(T[] items, List<long> ids, Action<T, long> show) where T : Component
    {
        for (var i = 0; i < items.Length; i++)
        {
            // Switched on before show is called, because an item whose id is unknown switches
            // itself off again in its SetData. The other way round it would stay visible with an
            // old icon.
            items[i].SceneObject.SetActive(i < ids.Count);
            if (i < ids.Count)
                show(items[i], ids[i]);
        }
    }
}

public sealed class UIEventRewardDetailPopupBonusCharacterItem : Behaviour
{
    [Bind] public Picture characterIconTexture = null!;

    public void SetData(long characterId)
    {
        var isKnown = DataManager.Need<CharacterData>().TryGetCharacterData(characterId, out var row);
        // Overrules the state that Fill has just set, so a character missing from the tables
        // leaves no icon behind.
        SceneObject.SetActive(isKnown);
        if (isKnown)
            UIService.SetCharacterParcelTexture(characterIconTexture, row.TextureDir, false);
    }
}

public sealed class UIEventRewardDetailPopupDebuffItem : Behaviour
{
    [Bind] public Sprite debuffIconSprite = null!;

    public void SetData(long debuffId)
    {
        var isKnown = DataManager.Need<EventContentData>().TryGetBuffExcel(debuffId, out var row);
        // As with the characters, an unknown debuff hides its item, while the percentage in the
        // popup still counts it.
        SceneObject.SetActive(isKnown);
        if (isKnown)
            UIService.SetUISprite(debuffIconSprite, row.SpriteName);
    }
}
