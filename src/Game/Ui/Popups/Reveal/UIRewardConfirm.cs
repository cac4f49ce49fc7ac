/*
 * Drives the reveal with one coroutine, co_Process, which goes through the entries, hands those to
 * be shown to CoShow and finishes in End. RewardInit and CharacterGachaRewardInit set the list and
 * start it; they differ in whether the results screen follows. The buttons don't touch the
 * coroutine itself: they set flags that the loop and the wait in CoShow read. The rewards of
 * duplicates are gathered in rewardList on the way, for the results screen.
 */
using System.Collections;

namespace Zorv.Ui;

/// <summary>
/// Uncovers the new students, one after another. A new one of the highest rarity is introduced first, and no skip passes her by.
/// </summary>
public sealed class UIRewardConfirm : UIBase
{
    [Bind] public Picture gradeIcon = null!, gradeBackGround = null!;
    public ClipPlayer animationRewardConfirm = null!;
    [Bind] public ZorvButton touchButton = null!, skipButton = null!;
    [Bind] public SceneObject set3Result = null!;
    [Bind] public UIRewardConfirmNewSSR uiRewardConfirmNewSSR = null!;
    [Bind] public UIRewardConfirmResult uiRewardConfirmResult = null!;
    [Bind] public SceneObject cover = null!;

    /// <summary>How many of the player's clips, in their order, belong to each moment; what is left belongs to single students.</summary>
    public int rerityAnimClipAddCount = 3, confirmAnimClipAddCount = 3, confirmCharSSRAnimClipAddCount = 1;

    /// <summary>
    /// Indexed by the number of the rarity. The leading null moves the first clip to index 1, so
    /// number 0 has no clip and CoPlay passes over it.
    /// </summary>
    private readonly List<AnimationClip?> rerityAnimClips = [null], confirmAnimClips = [null];
    private readonly List<AnimationClip> charSSR_AnimClips = [];
    private AnimationClip? confirmCharSSR_AnimClip, charAnimClipSSR;
    private List<RewardConfirmData> rewardConfirmDatas = [];
    private List<ParcelInfo> rewardList = [];
    private List<long> gachaList = [], newList = [];
    /// <summary>
    /// next ends the wait on the current entry and is cleared for each one. allskip makes the loop
    /// pass entries by until a new SSR clears it. allSkipRecode outlives that, and makes a later
    /// touch count as another skip.
    /// </summary>
    private bool next, allskip, allSkipRecode;
    private Routine? showing;
    private Rarity currentRaity;

    /// <summary>The one that is shown now.</summary>
    public RewardConfirmData? Current { get; private set; }

    protected override void OnCreate()
    {
        foreach (var type in new[] { ParcelType.Character, ParcelType.TSS, ParcelType.Equipment })
            uiRewardConfirmResult.HideRewardConfirmResult(type);
        uiRewardConfirmNewSSR.SceneObject.SetActive(false);
        touchButton.onClick.Add(OnNext);
        skipButton.onClick.Add(OnSkipAll);
        InitRewardConfirmAnimation();
    }

    private void InitRewardConfirmAnimation()
    {
        // Running ends of the groups. With the default counts 3, 3 and 1 they are 3, 6 and 7:
        // clips 0 to 2 go to the rarity, 3 to 5 to the confirmation, 6 to the confirmation after a
        // student's own clip, and those from 7 on to single students.
        var (first, second, third) = (rerityAnimClipAddCount, rerityAnimClipAddCount + confirmAnimClipAddCount,
            rerityAnimClipAddCount + confirmAnimClipAddCount + confirmCharSSRAnimClipAddCount);
        for (var i = 0; i < animationRewardConfirm.Clips.Count; i++)
        {
            var clip = animationRewardConfirm.Clips[i];
            if (i < first)
                rerityAnimClips.Add(clip);
            else if (i < second)
                confirmAnimClips.Add(clip);
            else if (i < third)
                confirmCharSSR_AnimClip = clip;
            else
                charSSR_AnimClips.Add(clip);
        }
    }

    /// <summary>
    /// No results screen follows these entries: the skip button is hidden and End goes straight
    /// back. A null pickupList makes co_Process look for the bonuses itself.
    /// </summary>
    public void RewardInit(List<RewardConfirmData> rewardDatas, List<PickupDuplicateBounsExcelData>? pickupList = null)
    {
        rewardConfirmDatas = rewardDatas;
        Utility.SetActive(skipButton, false);
        showing = StartRoutine(co_Process(false, pickupList));
    }

    /// <summary>Where the reveal is missing, the results follow at once.</summary>
    public static void ShowDrawn(List<long> characters, List<long> newCharacters, Action? onShown = null, bool isSkipped = false) =>
        UIManager.Instance.OpenAsync<UIRewardConfirm>(
            null,
            screen =>
            {
                screen.CharacterGachaRewardInit(characters, newCharacters, isSkipped);
                onShown?.Invoke();
            },
            refused: () =>
            {
                // The reward list is empty here, because duplicate rewards are gathered only
                // during the reveal.
                UIGachaResult.Show(characters, newCharacters, [], ShowMissionToasts);
                onShown?.Invoke();
            });

    /// <summary>
    /// The results follow. Of two copies drawn at once only the first is new. `isSkipped`: the player skipped what came before.
    /// </summary>
    public void CharacterGachaRewardInit(List<long> characters, List<long>? newCharacters, bool isSkipped = false)
    {
        // A copy that is used up below, so that neither the caller's list nor newList loses its
        // ids.
        var arrived = newCharacters?.ToList() ?? [];
        newList = [.. arrived];
        gachaList = characters;
        // Remove succeeds once for each time the id is listed: drawn 7, 7, 9 with 7 as new gives
        // true, false, false.
        rewardConfirmDatas = characters.ConvertAll(id => new RewardConfirmData(ParcelType.Character, id, arrived.Remove(id)));
        Utility.SetActive(skipButton, rewardConfirmDatas.Count == 10);
        // An earlier skip carries over only to a draw of ten, the same draws that get the skip
        // button.
        allskip = allSkipRecode = isSkipped && rewardConfirmDatas.Count == 10;
        showing = StartRoutine(co_Process(true, null));
    }

    private IEnumerator co_Process(bool showGachaResult, List<PickupDuplicateBounsExcelData>? injectedPickupList)
    {
        yield return null;
        rewardList = [];
        var pickups = injectedPickupList ?? FindPickups();
        foreach (var entry in rewardConfirmDatas)
        {
            charAnimClipSSR = null;
            next = false;
            // Must come before SetRewardData: the result panel tells new from duplicate by whether
            // this popup is active.
            uiRewardConfirmResult.OverLabPopup.SetActive(!entry.isNew);
            var row = entry.type is ParcelType.Character or ParcelType.TSS
                && DataManager.Need<CharacterData>().TryGetCharacterData(entry.Id, out var found) ? found : default;
            // Done before the skip test, so that the rewards of skipped duplicates still reach the
            // results screen.
            if (!entry.isNew)
                uiRewardConfirmResult.SetOverLabRewardList(entry.Id, rewardList,
                    GachaService.HasFragmentItemByDuplicationReward(entry.Id) ? pickups.Find(bonus => bonus.PickupCharacterId == entry.Id)
                        : null);
            var isIntroduced = entry.isNew && !row.IsEmpty && row.Rarity == Rarity.SSR;
            if (allskip && !isIntroduced)
                continue;
            // A new SSR ends the skip here, and the entries after it are shown again unless the
            // player skips once more.
            allskip = false;
            Current = entry;
            // Of its own, so that one that can't be shown keeps no other from coming.
            yield return StartRoutine(CoShow(entry, row, isIntroduced));
            uiRewardConfirmResult.HideRewardConfirmResult(entry.type);
        }
        Current = null;
        End(showGachaResult);
    }

    /// <summary>
    /// Fills the panel, plays the rarity clip, introduces a new SSR, then uncovers the result with
    /// the voice line and waits for the player. The result stays hidden until a CoPlay is called
    /// with showsResult true.
    /// </summary>
    private IEnumerator CoShow(RewardConfirmData entry, CharacterExcel row, bool isIntroduced)
    {
        SetRewardData(entry, row);
        yield return CoPlay(rerityAnimClips.ElementAtOrDefault((int)currentRaity), false);
        if (isIntroduced)
        {
            yield return CoIntroduce(entry, row);
            charAnimClipSSR = charSSR_AnimClips.Find(clip => clip.Name == row.AnimationSSR);
            if (charAnimClipSSR != null)
                yield return CoPlay(charAnimClipSSR, true);
        }
        PlayAudioClipsByDialog(entry);
        // A student with a clip of her own gets the shared closing clip; the rest get the one for
        // their rarity.
        yield return CoPlay(charAnimClipSSR != null ? confirmCharSSR_AnimClip : confirmAnimClips.ElementAtOrDefault((int)currentRaity),
            true);
        yield return null;
        while (!next)
            yield return null;
    }

    /// <summary>
    /// Reads the bonuses of the banner selected in the recruitment screen; with no such screen or
    /// an empty banner there are none. When IsRecruit is set and the exchange shop is found, its id
    /// and category replace the banner's.
    /// </summary>
    private static List<PickupDuplicateBounsExcelData> FindPickups()
    {
        if (UIManager.Instance.Get<UIGacha>() is not { SelectedGachaTab: { IsEmpty: false } banner } recruitment)
            return [];
        var shop = DataManager.Need<ShopData>();
        var (id, category) = (banner.Id, banner.CategoryType);
        if (recruitment.IsRecruit && shop.TryGetShopExcelData(banner.RecruitSellectionShopId, out var exchange))
        {
            id = exchange.UniqueId;
            category = exchange.CategoryType;
        }
        return shop.GetPickupDuplicateBounsExcelDataList(id)?.FindAll(bonus => bonus.CategoryType == category) ?? [];
    }

    private void SetRewardData(RewardConfirmData entry, CharacterExcel row)
    {
        SoundManager.Instance.StopDialogVoice();
        if (entry.type == ParcelType.Equipment && DataManager.Need<EquipmentItemData>().TryGetEquipmentData(entry.Id, out var equipment))
        {
            currentRaity = Rarity.R;
            uiRewardConfirmResult.SetResultInfoEquipment(equipment);
            UIService.LoadRarityIconEquipment_SSR(gradeIcon);
        }
        else if (!row.IsEmpty)
        {
            currentRaity = row.Rarity;
            if (entry.type == ParcelType.TSS)
                uiRewardConfirmResult.SetResultInfoTSS(row);
            else
                uiRewardConfirmResult.SetResultInfoCharacter(row);
            UIService.LoadRarityIconCharacter(entry.type, currentRaity, gradeIcon);
        }
        UIService.LoadRarityGradeBG(currentRaity, gradeBackGround);
        uiRewardConfirmResult.SetSpine(entry.type, entry.Id);
        uiRewardConfirmResult.SetResultRarityBG(currentRaity);
        set3Result.SetActive(false);
    }

    /// <summary>A clip that isn't there is over at once.</summary>
    private IEnumerator CoPlay(AnimationClip? clip, bool showsResult)
    {
        yield return null;
        // Ahead of the null test, so that a missing clip still uncovers the result.
        if (showsResult)
            set3Result.SetActive(true);
        if (clip == null)
            yield break;
        animationRewardConfirm.Clip = clip;
        animationRewardConfirm.Play(clip.Name);
        animationRewardConfirm.Sample();
        yield return animationRewardConfirm.Wait();
    }

    private IEnumerator CoIntroduce(RewardConfirmData entry, CharacterExcel row)
    {
        cover.SetActive(false);
        Utility.SetActive(touchButton, false);
        uiRewardConfirmResult.OverLabPopup.SetActive(false);
        uiRewardConfirmResult.CharacterSpeech.ShowSpeech(false);
        uiRewardConfirmNewSSR.SceneObject.SetActive(true);
        // The finally part gives back the cover, the speech and the touch button also when the
        // iterator is disposed before its end. The screen may be destroyed by then, hence the null
        // test.
        try
        {
            yield return entry.type == ParcelType.TSS ? uiRewardConfirmNewSSR.CoIntroduceTss(row) : uiRewardConfirmNewSSR.CoIntroduce(row);
        }
        finally
        {
            if (this != null)
            {
                uiRewardConfirmNewSSR.SceneObject.SetActive(false);
                uiRewardConfirmResult.CharacterSpeech.ShowSpeech(true);
                cover.SetActive(true);
                Utility.SetActive(touchButton, true);
            }
        }
    }

    private static void PlayAudioClipsByDialog(RewardConfirmData entry)
    {
        if (DataManager.Get<CharacterDialogData>()?.PickGreeting(entry.Id, entry.isNew) is not CharacterDialogInfo line)
            return;
        AudioService.LoadAudioClipsByDialog(AudioService.VoicesOf(line), static clips =>
        {
            if (clips is [var first, ..])
                SoundManager.Instance.PlayDialog(first);
        });
    }

    /// <summary>
    /// After a draw this screen stays open until the callback of the results closes it; otherwise
    /// it closes at once. Mission toasts are allowed after the close in both cases.
    /// </summary>
    private void End(bool showGachaResult)
    {
        if (!showGachaResult)
        {
            OnBack();
            ShowMissionToasts();
            return;
        }
        UIGachaResult.Show(gachaList, newList, rewardList, () =>
        {
            UIManager.Instance.Close(this);
            ShowMissionToasts();
        });
    }

    /// <summary>They have waited for the end of the show.</summary>
    internal static void ShowMissionToasts()
    {
        if (TaskManager.Instance.GetTask<ToastTask>() is ToastTask toasts)
            toasts.CanShowMissionToast = true;
    }

    // The player.

    public void OnNext()
    {
        if (animationRewardConfirm.IsPlaying())
            return;
        // Once the player has skipped, a plain touch on an introduced student resumes the skip
        // instead of moving on by one.
        if (allSkipRecode)
        {
            OnSkipAll();
            return;
        }
        uiRewardConfirmResult.OverLabPopup.SetActive(false);
        next = true;
    }

    /// <summary>
    /// Ends the wait on the current entry and passes the rest by up to the next new SSR. With a
    /// duplicate, a new SSR and a duplicate, a skip on the first leads to the SSR, and a touch
    /// there leads to the end. While a clip plays it does nothing.
    /// </summary>
    public void OnSkipAll()
    {
        if (!animationRewardConfirm.IsPlaying())
        {
            next = true;
            allskip = true;
            allSkipRecode = true;
        }
    }

    public override void OnAndroidBackButton()
    {
        if (!IsAnimationEnd)
            return;
        // With nothing to show there is nothing to skip.
        if (showing is not { IsDone: false })
            OnBack();
        else
            OnSkipAll();
    }

    public override void OnBack() => UIManager.Instance.Close(this);

    /// <summary>
    /// RewardInit doesn't set the skip flags, so they are cleared here to keep a skip from carrying
    /// over into a later reveal on the same screen.
    /// </summary>
    public override void OnClosed()
    {
        allskip = false;
        allSkipRecode = false;
        charAnimClipSSR = null;
        base.OnClosed();
    }

    public override void SampleOpened() => RewardInit([new(ParcelType.Character, 10001, true)]);
}
