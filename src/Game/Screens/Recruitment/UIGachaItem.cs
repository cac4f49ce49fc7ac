/*
 * Shows one drawn student as a card that turns over, and one reward that a duplicate brought as a
 * list entry. UIGachaItem is first given its student by Initilize, which picks the back by rarity,
 * and is turned later by OpenCard. Its routine sets IsFinishOneCycleDirecting once the turn is
 * over, which UIGachaResult waits for, and for a duplicate goes on to alternate between the
 * portrait and the rewards. UIGachaRewardItem is separate and is filled by a single call to SetUI.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>A student's card, face down at first. Of one that was there already, it goes on to show what she brought instead.</summary>
public sealed class UIGachaItem : Behaviour
{
    public enum GachaRewardType
    {
        None = 0,
        Doviru = 1,
        Fragment = 2,
    }

    private const float waitForShowCardTime = 1.2f, waitForShowRewardTime = 0.9f;
    /// <summary>
    /// Anim01 uncovers the first reward and, played in reverse, returns to the portrait; Anim02
    /// goes on to the second reward; Anim03 turns the card over.
    /// </summary>
    private const string Anim01 = "UIAni_Gacha_Overlap", Anim02 = "UIAni_Gacha_Overlap_2", Anim03 = "UIAni_Gacha_Rotate";

    [Bind] public Picture CardImage = null!, RewardCard = null!;
    [Bind] public SceneObject FrontSR = null!, FrontSSR = null!, BackR = null!, BackSR = null!, BackSSR = null!;
    [Bind(Optional = true)] public SceneObject? NewCard, NewFX, PickupMark;
    [Bind] public SceneObject[] StarObjects = [];
    [Bind(Optional = true)] public SceneObject[] FxUiObjects = [];
    [Bind(Optional = true)] public Label? Amount;

    private CharacterExcel characterExcel;
    private List<PickupDuplicateBounsExcelData> pickupList = [];
    private ClipPlayer? anim;

    public bool IsNewCard { get; private set; }

    public bool IsFinishOneCycleDirecting { get; private set; }

    /// <summary>
    /// Null where the banner gives no bonus for this student; it decides both the mark and the
    /// extra fragments.
    /// </summary>
    private PickupDuplicateBounsExcelData? Pickup => pickupList.Find(bonus => bonus.PickupCharacterId == characterExcel.Id);

    public void Initilize(long characterId, List<PickupDuplicateBounsExcelData>? pickups, bool isNewCard)
    {
        pickupList = pickups ?? [];
        IsNewCard = isNewCard;
        IsFinishOneCycleDirecting = false;
        if (!DataManager.Need<CharacterData>().TryGetCharacterData(characterId, out characterExcel))
        {
            // A card without data reports itself as finished, so the result screen does not wait
            // for it, and OpenCard leaves it alone.
            IsFinishOneCycleDirecting = true;
            return;
        }
        UIService.SetSkillCardParcelTexture(CardImage, characterExcel.TextureSkillCardLength > 0 ? characterExcel.TextureSkillCard(0) : "");
        var rarity = characterExcel.Rarity;
        // N shares the back of R. The front has objects for SR and SSR only, so a card of lower
        // rarity turns with neither.
        BackR.SetActive(rarity is Rarity.R or Rarity.N);
        BackSR.SetActive(rarity == Rarity.SR);
        BackSSR.SetActive(rarity == Rarity.SSR);
        foreach (var effect in FxUiObjects)
            effect.SetActive(true);
    }

    public void OpenCard()
    {
        if (IsFinishOneCycleDirecting)
            return;
        if (TaskManager.Instance.GetTask<TutorialTask>() is { IsTutorialState: true })
            foreach (var effect in FxUiObjects)
                effect.SetActive(false);
        FrontSR.SetActive(characterExcel.Rarity == Rarity.SR);
        FrontSSR.SetActive(characterExcel.Rarity == Rarity.SSR);
        Utility.SetActive(NewCard, IsNewCard);
        Utility.SetActive(NewFX, IsNewCard);
        Utility.SetActive(PickupMark, Pickup != null);
        // A grade of 3 lights the first three stars and switches off the rest; the row is arranged
        // afterwards, when it is settled which are visible.
        for (var i = 0; i < StarObjects.Length; i++)
            StarObjects[i].SetActive(i < characterExcel.DefaultStarGrade);
        StarObjects[0].GetComponentInParent<Flow>()?.Arrange();
        StartRoutine(co_AnimationProcess());
    }

    private IEnumerator co_AnimationProcess()
    {
        Utility.SetActive(Amount, false);
        yield return CoPlay(Anim03, false);
        // Set before the rewards are shown, because a duplicate's loop does not end and the result
        // screen would otherwise wait for it without end.
        IsFinishOneCycleDirecting = true;
        UIManager.CanInputLayer[InputLayer.Temp1] = true;
        yield return new WaitRealSeconds(waitForShowRewardTime);
        if (!IsNewCard)
            yield return co_PlayLoopAnim();
    }

    private IEnumerator co_PlayLoopAnim()
    {
        // Runs until the routine is stopped from outside. The wait at the end of a round also
        // keeps it from spinning when both rewards are left out and there is no clip to play.
        while (true)
        {
            Utility.SetActive(Amount, true);
            yield return co_PlayReward(GachaRewardType.Doviru);
            yield return co_PlayReward(GachaRewardType.Fragment);
            Utility.SetActive(Amount, false);
            yield return CoPlay(Anim01, true);
            yield return new WaitRealSeconds(waitForShowCardTime);
        }
    }

    private IEnumerator co_PlayReward(GachaRewardType type)
    {
        // Fragments add the banner's bonus to the student's own amount: 30 and a bonus of 70 would
        // show as "x100". The other kind takes the amount as it is.
        var (item, amount, clip) = type == GachaRewardType.Fragment
            ? (characterExcel.CharacterPieceItemId, characterExcel.CharacterPieceItemAmount + (Pickup?.RewardParcelInfo.Amount ?? 0),
                Anim02)
            : (characterExcel.SecretStoneItemId, (long)characterExcel.SecretStoneItemAmount, Anim01);
        // A reward of nothing, or of an unknown item, is passed over at once, without clip or
        // wait.
        if (amount == 0 || !DataManager.Need<ItemData>().TryGetData(item, out var row))
            yield break;
        UIService.SetCurrencyParcelTexture(RewardCard, row.Icon);
        Utility.SetText(Amount, string.Create(CultureInfo.InvariantCulture, $"x{amount}"));
        yield return CoPlay(clip, false);
        yield return new WaitRealSeconds(waitForShowRewardTime);
    }

    private IEnumerator CoPlay(string clip, bool isReverse)
    {
        // Looked up at first use and kept. A card without a player ends here at once, and its
        // routine goes on to the next step.
        anim = anim != null ? anim : GetComponent<ClipPlayer>();
        if (anim != null)
            yield return Utility.PlayAnimationYield(anim, clip, isReverse, null);
    }
}

/// <summary>One thing that a duplicate brought.</summary>
public sealed class UIGachaRewardItem : Behaviour
{
    [Bind] public Picture texture = null!;
    [Bind] public Label count = null!, rewardName = null!;
    [Bind(Optional = true)] public SceneObject[] pickupDisplay = [];

    public void SetUI(long rewardItemId, long amount, bool isPick)
    {
        // Returns before the object is switched on, so an entry for nothing does not make itself
        // visible; an unknown item does the same but is logged.
        if (amount == 0)
            return;
        if (!DataManager.Need<ItemData>().TryGetData(rewardItemId, out var item))
        {
            DataValidator.WriteErrorLog($"[GachaOverlabRewardList_SecretStoneItemId] No ItemData({rewardItemId}.)");
            return;
        }
        foreach (var mark in pickupDisplay)
            mark.SetActive(isPick);
        SceneObject.SetActive(true);
        UIService.SetCurrencyParcelTexture(texture, item.Icon);
        count.Text = amount.ToString(CultureInfo.InvariantCulture);
        rewardName.Text = DataManager.Need<LocalizeEtcData>().GetName(ParcelType.Item, rewardItemId);
    }
}
