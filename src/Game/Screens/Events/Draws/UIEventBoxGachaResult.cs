/*
 * Plays back the outcome of a box draw and lets the player choose how many the larger button
 * draws. Show stores the elements, fills the slots and starts Co_Show, which brings the student,
 * opens the slots one by one, lets her speak and at last frees the buttons. SkipToEnd stops that
 * routine and jumps to the same end state. The slots, the pages and her words all go by
 * resultElements, so it must be set before SetResults runs. The popup at the end saves its count
 * and hands it to the box screen.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>What was drawn from the box: wrapped first, then opened one after another. Many are added up and leafed through.</summary>
public sealed class UIEventBoxGachaResult : Behaviour
{
    private const float delayDuringItem = 0.07f, delayBeforeResult = 1;
    private const DialogCategory Category = DialogCategory.UIEventBoxGachaShop;

    /// <summary>Another student than the one at the box, perhaps: she has come to see what was drawn.</summary>
    [Bind] public SpineChatDialogContainerEvent spineChatContainerEvent = null!;
    [Bind] public Transform spineOffsetTransform = null!, dialogOffsetTransform = null!;
    [Bind] public Grid grid = null!;
    [Bind] public ButtonActivator closeButton = null!, retryButton = null!;
    [Bind] public ZorvButton prevPage = null!, nextPage = null!;
    [Bind] public EventBoxGachaResultItem[] results = [];

    private List<EventContentBoxGachaElement> resultElements = [];
    private Routine? showing;
    /// <summary>
    /// isSingle goes by the count before summing up, so that a retry repeats the kind of draw that
    /// was made.
    /// </summary>
    private bool isSingle, enableRetry;
    private int currentPage;

    public bool IsPlaying => showing is { IsDone: false };

    /// <summary>
    /// The index of the last page, from 0. With 10 slots, 10 elements give 9 / 10 = 0 and 11 give
    /// 10 / 10 = 1.
    /// </summary>
    private int maxPage => (resultElements.Count - 1) / results.Length;

    /// <summary>
    /// Stops at the first inactive slot, which is enough because SetResults fills them from the
    /// front. It is evaluated anew at each use, so it follows the page on view.
    /// </summary>
    private IEnumerable<EventBoxGachaResultItem> Shown => results.TakeWhile(static item => item.SceneObject.ActiveSelf);

    private UIEventBoxGacha Screen => GetComponentInParent<UIEventBoxGacha>()!;

    protected override void OnCreate()
    {
        closeButton.onClick.Add(() => Screen.CloseResult());
        retryButton.onClick.Add(() => Screen.OnClickRetry(isSingle));
        prevPage.onClick.Add(() => Turn(-1));
        nextPage.onClick.Add(() => Turn(1));
    }

    public void Show(EventContentSeasonInfo season, List<EventContentBoxGachaElement> elements, bool enableRetry)
    {
        this.enableRetry = enableRetry;
        isSingle = elements.Count < 2;
        // Only a draw too large for the slots is summed up: three ordinary elements with 5, 5 and
        // 10 of one thing become a single one with 20. A prize never merges with an ordinary
        // element, and only the first reward of each is counted. Should the groups still outnumber
        // the slots, the rest go to further pages.
        resultElements = results.Length < elements.Count ? Summarize(elements) : elements;
        currentPage = 0;
        SceneObject.SetActive(true);
        SetResults();
        closeButton.IsActive = retryButton.IsActive = false;
        prevPage.SceneObject.SetActive(false);
        nextPage.SceneObject.SetActive(false);
        // A playback still running would go on driving the same slots beside the new one.
        StopRoutine(showing);
        showing = StartRoutine(Co_Show(season));
    }

    private IEnumerator CoCallStudent(EventContentSeasonInfo season)
    {
        yield return EventStudent.CoFetch(spineChatContainerEvent, () => spineChatContainerEvent.SetRandomCharacter(season, Category));
        DataManager.Need<EventContentData>().TryGetSpineDialogOffsetExcel(season.EventContentId, EventContentType.BoxGachaResult,
            spineChatContainerEvent.CharacterId, out var place);
        EventStudent.Place(spineOffsetTransform, dialogOffsetTransform, place);
        spineChatContainerEvent.InitCategoryAndSeasonInfo(Category, season, true);
    }

    /// <summary>Equal things together, prizes before all. The server's list stays as it is.</summary>
    private static List<EventContentBoxGachaElement> Summarize(List<EventContentBoxGachaElement> elements) =>
        [.. elements.GroupBy(static element => (element.IsPrize, Key: element.Rewards is [var first, ..] ? first.Key : ParcelKeyPair.Empty))
            .OrderByDescending(static group => group.Key.IsPrize)
            .Select(static group => new EventContentBoxGachaElement
            {
                IsPrize = group.Key.IsPrize,
                Rewards = [new ParcelInfo(group.Key.Key, group.Sum(static element => element.Rewards?.FirstOrDefault()?.Amount ?? 0))],
            })];

    private void SetResults()
    {
        for (var i = 0; i < results.Length; i++)
        {
            // With 10 slots, slot 3 on page 1 shows element 13. Slots past the end are switched
            // off, and Shown depends on that.
            var at = currentPage * results.Length + i;
            results[i].SceneObject.SetActive(at < resultElements.Count);
            if (at < resultElements.Count)
                results[i].SetData(resultElements[at]);
        }
        grid.Reposition();
    }

    private void Turn(int way)
    {
        currentPage = Math.Clamp(currentPage + way, 0, maxPage);
        SetResults();
        // SetData has put each slot back to the start of its opening clip, so a turned page must
        // be brought to the opened state by hand.
        foreach (var item in Shown)
            item.PlayResultEnd();
        ShowPageButtons();
    }

    private void ShowPageButtons()
    {
        prevPage.SceneObject.SetActive(currentPage > 0);
        nextPage.SceneObject.SetActive(currentPage < maxPage);
    }

    private IEnumerator Co_Show(EventContentSeasonInfo season)
    {
        // On her own way: she comes also when the player skips the rest.
        yield return StartRoutine(CoCallStudent(season));
        // The slots are fixed before the loop, since the lazy Shown would otherwise look at their
        // activity again after each wait.
        foreach (var item in Shown.ToArray())
        {
            item.PlayOpen();
            yield return new WaitSeconds(delayDuringItem);
        }
        yield return new WaitSeconds(delayBeforeResult);
        foreach (var item in Shown.ToArray())
        {
            item.PlayResult();
            yield return new WaitSeconds(delayDuringItem);
        }
        Speak();
        ShowPageButtons();
        // The buttons wait until she has finished. Without a dialog IsSpeaking is false and the
        // loop ends at once.
        while (IsSpeaking)
            yield return null;
        ShowButtons();
    }

    /// <summary>
    /// The routine is stopped first, or its next step would play clips over the end state set here.
    /// Clearing showing makes IsPlaying false, so a later SetRetry acts on the button at once.
    /// </summary>
    public void SkipToEnd()
    {
        StopRoutine(showing);
        showing = null;
        foreach (var item in Shown)
            item.PlayResultEnd();
        // When the skip comes during her line, it isn't started a second time.
        if (!IsSpeaking)
            Speak();
        ShowPageButtons();
        ShowButtons();
    }

    private bool IsSpeaking => spineChatContainerEvent.ChatDialog is { IsPlaying: true };

    /// <summary>
    /// One prize anywhere among the elements is enough, also on a page that isn't on view.
    /// </summary>
    private void Speak() => spineChatContainerEvent.PlayDialogOnPurchase(Category,
        resultElements.Exists(static element => element.IsPrize) ? DialogCondition.BoxGachaPrize : DialogCondition.BoxGachaNormal);

    private void ShowButtons()
    {
        closeButton.IsActive = true;
        retryButton.IsActive = enableRetry;
    }

    /// <summary>
    /// During playback only the wish is kept, and ShowButtons applies it at the end. Otherwise the
    /// button would become active before the results are out.
    /// </summary>
    public void SetRetry(bool enable)
    {
        enableRetry = enable;
        retryButton.IsActive = enable && !IsPlaying;
    }
}

/// <summary>
/// One slot of the result. SetData has to come before the play methods, because they choose clip
/// and sound by the prize mark it sets.
/// </summary>
public sealed class EventBoxGachaResultItem : Behaviour
{
    [Bind] public ClipPlayer ani = null!;
    [Bind] public EventBoxGachaItemDisplay item = null!;
    [Bind] public SceneObject prizeMark = null!, wrapped = null!;

    private string Kind => prizeMark.ActiveSelf ? "Special" : "Normal";

    public void SetData(EventContentBoxGachaElement element)
    {
        // The mark goes first, since Kind reads it for the name of the clip sampled below.
        prizeMark.SetActive(element.IsPrize);
        item.SetData(element.Rewards);
        Utility.SampleAnimation(ani, $"UIAni_Event_Gacha_Item_Open_{Kind}", 0);
    }

    public void PlayOpen()
    {
        SoundManager.Instance.PlayUISound(prizeMark.ActiveSelf ? "EVENT_PRIZE" : "EVENT_BOX");
        ani.Play($"UIAni_Event_Gacha_Item_Open_{Kind}");
    }

    public void PlayResult() => ani.Play($"UIAni_Event_Gacha_Item_Overlap_{Kind}");

    public void PlayResultEnd()
    {
        // Stopped before sampling, so that a clip under way doesn't move the slot off its last
        // frame again.
        ani.Stop();
        Utility.SampleAnimation(ani, $"UIAni_Event_Gacha_Item_Overlap_{Kind}", 1);
    }
}

/// <summary>How many the larger button draws.</summary>
public sealed class UIEventBoxGachaOptionPopup : UIBase
{
    [Bind] public IntTabController tabController = null!;
    [Bind] public ZorvButton cancel = null!, confirm = null!;

    private static EventContentsBoxGachaMultipickCountSaveData Saved =>
        ClientSaveDataRepository.Instance.Get<EventContentsBoxGachaMultipickCountSaveData>();

    protected override void OnCreate()
    {
        base.OnCreate();
        cancel.onClick.Add(OnBack);
        confirm.onClick.Add(OnClickConfirm);
        // Tabs and Keys run in parallel: the label on tab i names the count that Keys[i] stands
        // for.
        for (var i = 0; i < tabController.Tabs.Length; i++)
            foreach (var label in tabController.Tabs[i].GetComponentsInChildren<Label>(includeInactive: true))
                label.Text = ScreenLooks.Localize("UI_Event_BoxGacha_Button_set_time", tabController.Keys[i]);
    }

    /// <summary>A count that isn't offered any more gives way to the nearest.</summary>
    public override IEnumerator Co_Loading()
    {
        var count = Saved.MultipickCount;
        // With keys 10, 50 and 100, a saved 20 selects 10. At equal distance the key listed first
        // wins.
        tabController.SetTab(tabController.Keys.MinBy(key => Math.Abs(key - count)));
        yield return base.Co_Loading();
    }

    private void OnClickConfirm()
    {
        var (saved, count) = (Saved, tabController.Current);
        // Written only on a change, while the box screen is told in either case, if there is one.
        if (saved.MultipickCount != count)
        {
            saved.MultipickCount = count;
            saved.Save();
        }
        UIManager.Instance.Get<UIEventBoxGacha>()?.SetMultiPickCount(count);
        OnBack();
    }

    public override void SampleLoading() => SampleAccount.LoadSaves();
}
