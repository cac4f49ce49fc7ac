/*
 * Lets the player choose reports for a student, shows the level and price they would bring, and
 * sends the request. SetData copies the student through Begin, groups the owned reports into
 * stacks and fills the slots; from then on each change of the choice leads to Refresh, which works
 * out the level, the price and the button from the slots' input counts. OnClickLevelUp turns those
 * counts into amounts per stack and sends them. A good answer starts CoPresent, which plays the
 * effect, empties the slots and renews the detail screen. The slots read the panel's student and
 * estimated level to decide whether more may be put in.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Raises a student's level with reports. Beside what she is stands what she will be.</summary>
public class UICharacterGrowth_LevelUpEstimation : UICharacterGrowth_EstimationBase
{
    [Bind] public List<UICharacterExpExpendables> ExpendablesSlotList = [];
    [Bind(Optional = true)] public ZorvButton? AutoSelectButton;
    [Bind(Optional = true)] public SceneObject? AutoSelectUI, DisableAutoSelectUI;
    [Bind(Optional = true)] public List<SceneObject> EffectSlot = [], EffectLight = [];

    /// <summary>Parts of the effect that only a new level shows.</summary>
    [Bind(Optional = true)] public List<Widget> LevelUpEffectObjectList = [];

    /// <summary>
    /// Amounts to consume, keyed by the server id of a stack, whereas stacks is keyed by the kind
    /// of item.
    /// </summary>
    private readonly Dictionary<long, long> consumeTable = [];

    /// <summary>By kind, so that an estimate doesn't go through everything that the player owns.</summary>
    private readonly Dictionary<long, List<ItemObject>> stacks = [];
    private VoicePlayInfo? voiceInfo;
    /// <summary>
    /// Written by Refresh and ShowPrice: the price, the experience that would go beyond the highest
    /// level, and the whole experience of the chosen reports.
    /// </summary>
    private long lvUpCurrencyRequired, overExp, feedTotalExp;
    /// <summary>
    /// Decided at the click and read when the answer is presented.
    /// </summary>
    private bool isLevelUp;

    public int EstimatedLevel { get; private set; }

    public bool IsActiveEffect => IsEffectActive;

    public long Cost => lvUpCurrencyRequired;

    protected override void OnCreate()
    {
        if (UpGradeButton != null)
            UpGradeButton.onClick.Add(OnClickLevelUp);
        if (AutoSelectButton != null)
            AutoSelectButton.onClick.Add(OnClickAutoSelectExpendables);
        // The choice itself lives in the slots, so the message's content isn't needed; the
        // estimate is worked out anew from their counts.
        this.Hear<ClickExpendablesMessage>(_ => Refresh());
        this.Hear<CharacterLevelUpResponseMessage>(HandleLevelUp);
    }

    public override void SetData(AssetObjectBase? asset)
    {
        if (asset is not CharacterObject character)
            return;
        Begin(character);
        Utility.SetActive(UpGradeEffect, false);
        // Stays null until the callback brings a voice, so that the last student's voice can't be
        // played for this one; CoPresent is silent while it is null.
        voiceInfo = null;
        // Vehicles have no voice.
        if (character is not TSSObject)
            AudioService.CreateCommonVoicePlayInfo(VoiceEvent.CharacterLevelUp, character.UniqueId, found => voiceInfo = found);
        FillSlots();
        // Comes after FillSlots, because it looks at what the slots can still take in and at what
        // one report of each is worth.
        var canSelect = CanSelect(character);
        Utility.SetActive(AutoSelectUI, canSelect);
        Utility.SetActive(DisableAutoSelectUI, !canSelect);
        Refresh();
    }

    private void FillSlots()
    {
        // Rebuilt on each SetData, since the counts in the old stacks may be spent. A list is made
        // only when a report goes into it, so no list is empty and taking its first element below
        // is within range.
        stacks.Clear();
        foreach (var report in Account.ItemInventory.Find(ItemCategory.CharacterExpGrowth))
        {
            if (!stacks.TryGetValue(report.UniqueId, out var kind))
                stacks[report.UniqueId] = kind = [];
            kind.Add(report);
        }
        var ids = DataManager.Need<ItemData>().GetCategotyList(ItemCategory.CharacterExpGrowth);
        for (var i = 0; i < ExpendablesSlotList.Count; i++)
        {
            // Slots follow the order of the category list, and those beyond its end are hidden. A
            // kind that the player doesn't own still gets its slot, with null for the item and the
            // parcel to tell what it is.
            var slot = ExpendablesSlotList[i];
            slot.SceneObject.SetActive(i < ids.Count);
            slot.CharacterGrowth_LevelUpEstimation = this;
            if (i < ids.Count)
                slot.SetData(stacks.GetValueOrDefault(ids[i])?[0], new(ParcelType.Item, ids[i]), null);
        }
    }

    /// <summary>There is room for a level, a report, and gold for it.</summary>
    private bool CanSelect(CharacterObject character) => character.CanLevelUp()
        && ExpendablesSlotList.Where(static slot => slot.CanInputCount > 0)
        .MinBy(static slot => slot.GetFeedExp()) is UICharacterExpExpendables least
        && Gold >= CharacterDBService.LevelUpCurrencyRequired(least.GetFeedExp());

    /// <summary>Estimates by the rules that the server settles with.</summary>
    public void Refresh()
    {
        if (CurCharacter is not CharacterObject character || virtualCharacterObj is not CharacterObject estimate)
            return;
        feedTotalExp = 0;
        overExp = 0;
        // The student's present level and experience stand as the estimate when nothing is chosen
        // or she can't be raised.
        EstimatedLevel = character.Level;
        foreach (var slot in ExpendablesSlotList)
            feedTotalExp += slot.InputCount * slot.GetFeedExp();
        var exp = character.Exp;
        if (character.CanLevelUp() && feedTotalExp > 0
            && CharacterDBService.TryGetLevelAndExpAfterFeed(character.DB, feedTotalExp, character.MaxLevel, out var level, out exp,
                out var beyond))
        {
            EstimatedLevel = level;
            overExp = beyond;
        }
        // Only the copy is changed; the student keeps her values until the server has answered.
        // The comparison below needs both panels filled, and Begin has filled the other.
        estimate.Level = EstimatedLevel;
        estimate.Exp = exp;
        virtualCharacterInfo.SetGrowthData(estimate);
        virtualCharacterInfo.CompareStatValue(characterInfo);
        ShowPrice(character);
    }

    private void ShowPrice(CharacterObject character)
    {
        // Experience beyond the highest level isn't charged: with 1000 fed and 200 over, the price
        // is that of 800.
        lvUpCurrencyRequired = character.CanLevelUp() ? CharacterDBService.LevelUpCurrencyRequired(feedTotalExp - overExp) : 0;
        var isEnough = Gold >= lvUpCurrencyRequired;
        var hasReports = ExpendablesSlotList.Exists(static slot => slot.CanInputCount > 0);
        // A student who can't be raised gets the reason for it instead of a shortage, as more gold
        // or reports wouldn't help her.
        ShowShortage(character.CanLevelUp() ? UIService.GetNotEnoughMessage(isEnough, hasReports) : WhyNothing(character.Level));
        // A price of zero keeps the button off, even though any purse covers it.
        ShowButton(isEnough && lvUpCurrencyRequired != 0 && character.CanLevelUp());
        Utility.SetText(CostText, UIService.SetRequierCostApplyTextColor(lvUpCurrencyRequired));
    }

    /// <summary>At the highest level there is no more to say than the mark above does.</summary>
    private string WhyNothing(int level) => level < ConstData.CommonData.AccountMaxLevel ? Limit : "";

    /// <summary>Why reports are of no use before the player's next level.</summary>
    protected virtual string Limit => ScreenLooks.Localize("UI_CharacterExpExpendable_Use_MaxLevel");

    public void OnClickAutoSelectExpendables()
    {
        if (CurCharacter is not CharacterObject character)
            return;
        // Empties the slots first, so that the automatic choice doesn't build on what was put in
        // by hand.
        foreach (var slot in ExpendablesSlotList)
            slot.ResetData();
        // The choice sorts its list; the slots keep their places.
        List<UICharacterExpExpendables> sorted = [.. ExpendablesSlotList];
        // The sorted list holds the same slot objects, so the counts set on them are those that
        // Refresh then reads.
        UIService.AutoMaterialSelect(character, ref sorted, Gold);
        Refresh();
    }

    public virtual void OnClickLevelUp()
    {
        if (CurCharacter is not CharacterObject character)
            return;
        // Compared before sending, with the estimate of the last Refresh; once the student has her
        // new level the two could be equal and the effect would miss its level parts.
        isLevelUp = character.Level != EstimatedLevel;
        consumeTable.Clear();
        foreach (var slot in ExpendablesSlotList)
            Spread(slot);
        // Sends a copy of the table, because the next click clears this one.
        Request(character.ServerId, new(consumeTable));
    }

    protected virtual void Request(long serverId, Dictionary<long, long> consumed) =>
        NetworkTaskManager.Send(new CharacterExpNetworkTask { TargetCharacterId = serverId, ConsumedItemDBIdAndCount = consumed });

    /// <summary>One kind may lie in several stacks.</summary>
    private void Spread(UICharacterExpExpendables slot)
    {
        // Takes from the stacks in order until the count is met. With 120 due and stacks of 100
        // and 50, the first gives 100 and the second 20; due then falls to -30 and the loop ends.
        var due = slot.InputCount;
        foreach (var stack in stacks.GetValueOrDefault(slot.Parcel.Id) ?? [])
        {
            if (due <= 0)
                return;
            // An empty stack would otherwise enter the request with an amount of zero.
            if (stack.StackCount <= 0)
                continue;
            consumeTable[stack.ServerId] = Math.Min(due, stack.StackCount);
            due -= stack.StackCount;
        }
    }

    /// <summary>After a refusal the choice still stands.</summary>
    private void HandleLevelUp(CharacterLevelUpResponseMessage answer)
    {
        if (answer.Error == WebAPIErrorCode.None)
            StartRoutine(CoPresent());
    }

    protected IEnumerator CoPresent()
    {
        // Input is held until the effect has ended, and released on leaving the block.
        using (InputProtecter.Hold(InputLayer.Animation))
        {
            // Lights only the slots that gave something. This reads the input counts, which is why
            // the slots are emptied only after the effect.
            for (var i = 0; i < ExpendablesSlotList.Count; i++)
                foreach (var list in new[] { EffectSlot, EffectLight })
                    if (i < list.Count)
                        list[i].SetActive(ExpendablesSlotList[i].InputCount != 0);
            foreach (var part in LevelUpEffectObjectList)
                part.Enabled = isLevelUp;
            if (isLevelUp && voiceInfo != null)
                SoundManager.Instance.PlayVoice(voiceInfo.SoundClip);
            yield return CoPlayEffect();
            Utility.SetActive(UpGradeEffect, false);
        }
        foreach (var slot in ExpendablesSlotList)
            slot.ResetData();
        Renew();
    }

    /// <summary>What has grown shows it everywhere.</summary>
    protected virtual void Renew() => RefreshDetail();
}

/// <summary>One kind of report.</summary>
public sealed class UICharacterExpExpendables : UIExpendables
{
    public UICharacterGrowth_LevelUpEstimation? CharacterGrowth_LevelUpEstimation { get; set; }

    /// <summary>
    /// Null until FillSlots has given the slot its panel and the panel has a student; the checks on
    /// her are then skipped.
    /// </summary>
    private CharacterObject? Character => CharacterGrowth_LevelUpEstimation?.CurCharacter;

    /// <summary>No student is raised beyond the player's own level.</summary>
    protected override bool IsCanNotInput => base.IsCanNotInput
        || IsInputItem && Character is CharacterObject character
        && (character.MaxLevel == CharacterGrowth_LevelUpEstimation!.EstimatedLevel || !character.CanLevelUp());

    /// <summary>
    /// The base handles the tap first; the message only adds why nothing more can go in.
    /// </summary>
    public override void OnClickAddIngredient()
    {
        base.OnClickAddIngredient();
        if (Character is CharacterObject character && !character.CanLevelUp())
            UIManager.Instance.OpenMessagePopup("UI_CharacterExpExpendable_Use_MaxLevel");
    }
}
