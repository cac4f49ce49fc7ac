/*
 * Shows account data on the lobby: name and level, a countdown tooltip for action points, mission
 * progress, and picture tags that take turns. OnCreate hooks up the buttons, listeners and tween
 * endings. The account and mission widgets then redraw in OnEnable, while the tooltip starts out
 * closed and the tags change only when RefreshTags is called. Tables may not be loaded yet, so
 * each widget checks for its table and otherwise keeps or clears what it shows. The tooltip and
 * the tags run routines that share fields with the click and tween handlers, so starting, stopping
 * and resetting them must keep to the order used here.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>The player's name and level. A tap leads to the profile.</summary>
public sealed class UILobbyAccountInfo : Behaviour
{
    [Bind(Optional = true)] public ZorvButton[] accountinfoButtons = [];
    [Bind] public Label nickname = null!;
    [Bind] public Label level = null!;
    [Bind(Optional = true)] public Label? exp;
    [Bind(Optional = true)] public Slider? expGauge;
    [Bind(Optional = true)] public SceneObject? normalLevelExp;
    [Bind(Optional = true)] public SceneObject? maxLevelExp;

    private static AccountInfo Account => ZorvAccount.Instance.AccountInfo;

    protected override void OnCreate()
    {
        foreach (var button in accountinfoButtons)
            button.onClick.Add(OnClickButton);
    }

    protected override void OnEnable() => RefreshAll();

    public void RefreshAll()
    {
        RefreshNickname();
        RefrehsLevelExp();
    }

    public void RefreshNickname() => nickname.Text = Account.Nickname;

    /// <summary>
    /// The level needs only the account, so it is written before the table is checked. Without the
    /// table the experience parts keep what they showed.
    /// </summary>
    public void RefrehsLevelExp()
    {
        level.Text = Account.Level.ToString(CultureInfo.InvariantCulture);
        if (DataManager.Get<AccountExpInfoData>() == null)
            return;
        // At the highest level the two groups swap and the method ends early, so the text and
        // gauge of the hidden group are left as they were.
        var isMost = Account.IsMaxLevelExp();
        if (normalLevelExp != null)
            normalLevelExp.SetActive(!isMost);
        if (maxLevelExp != null)
            maxLevelExp.SetActive(isMost);
        if (isMost)
            return;
        if (exp != null)
            exp.Text = Account.GetCurrentExpString();
        if (expGauge != null)
            expGauge.Value = Account.GetCurrentExpRatio();
    }

    public void OnClickButton() => UIManager.Instance.OpenAsync<UIAccountInfo>();
}

/// <summary>Tells for a few seconds when the next point comes.</summary>
public sealed class UILobbyApAutoChargeTooltip : Behaviour
{
    private const int WaitForClose = 3;

    [Bind(Optional = true)] public ZorvButton? apButton;
    [Bind(Optional = true)] public ZorvButton? tooltipButton;
    [Bind(Optional = true)] public ZorvButton? backgroundButton;
    [Bind] public SceneObject tooltipParent = null!;
    [Bind] public Label tooltipLabel = null!;

    private Routine? refreshCoroutine;
    /// <summary>
    /// Seconds shown since the last touch. CoRefresh counts it up and OnClickTooltip sets it back
    /// to zero, which is how a touch prolongs a routine that is already running.
    /// </summary>
    private int elapsedTime;

    protected override void OnCreate()
    {
        apButton?.onClick.Add(OnClickAp);
        tooltipButton?.onClick.Add(OnClickTooltip);
        backgroundButton?.onClick.Add(CloseTooltip);
    }

    protected override void OnEnable() => CloseTooltip();

    /// <summary>
    /// Works as a switch: a second tap closes. A tap that arrives while the widget is hidden in the
    /// hierarchy starts nothing.
    /// </summary>
    public void OnClickAp()
    {
        if (!SceneObject.ActiveInHierarchy)
            return;
        if (tooltipParent.ActiveSelf)
        {
            CloseTooltip();
            return;
        }
        tooltipParent.SetActive(true);
        refreshCoroutine = StartRoutine(CoRefresh());
    }

    /// <summary>The tooltip stays for as long again.</summary>
    public void OnClickTooltip() => elapsedTime = 0;

    /// <summary>
    /// Also called by OnEnable before any routine exists, and by CoRefresh as its own last step, so
    /// the routine passed to StopRoutine may be null or the one now running. The field is emptied
    /// first so that it doesn't keep a finished routine.
    /// </summary>
    public void CloseTooltip()
    {
        tooltipParent.SetActive(false);
        var running = refreshCoroutine;
        refreshCoroutine = null;
        StopRoutine(running);
    }

    private IEnumerator CoRefresh()
    {
        elapsedTime = 0;
        // Untouched, the loop runs with 0, 1 and 2 and closes after the third wait. A touch during
        // the second wait turns 2 into 0, so three more rounds follow.
        while (elapsedTime < WaitForClose)
        {
            // Null means that no countdown can be worked out; the label then keeps its last text.
            if (FindText() is string text)
                tooltipLabel.Text = text;
            // Counted before the wait: a touch during it begins anew.
            elapsedTime++;
            yield return new WaitRealSeconds(1);
        }
        CloseTooltip();
    }

    /// <summary>The server counts whole seconds from its last change of the points.</summary>
    private static string? FindText()
    {
        var account = ZorvAccount.Instance;
        // The limit depends on the account's level. A missing table, a missing row, or points at
        // or above the limit all end in the text for full points, as nothing is being counted
        // down.
        if (DataManager.Get<AccountExpInfoData>()?.TryGetValue(account.AccountInfo.Level, out var row) != true
            || account.GetCurrentCurrency(CurrencyTypes.ActionPoint) >= row.APAutoChargeMax)
            return ScreenLooks.Localize("UI_LOBBY_AP_AutoRecoverMax");
        // Less than 1000 milliseconds would make the period zero below, and the remainder would
        // divide by zero.
        if (DataManager.Get<CurrencyData>()?.TryGetValue(CurrencyTypes.ActionPoint, out var currency) != true
            || currency.AutoChargeMsc < 1000)
            return null;
        var period = currency.AutoChargeMsc / 1000;
        // With no recorded change the count starts now, which shows one full period.
        var updated = account.CurrencyInfo.DBCache?.UpdateTimeDict?.GetValueOrDefault(CurrencyTypes.ActionPoint) ?? ServerClock.Now;
        // With a period of 360 and 800 seconds gone, 800 % 360 is 80, so 280 are left: 4 minutes
        // and 40 seconds. On an exact multiple the remainder is 0 and a whole period is shown,
        // never zero.
        var left = TimeSpan.FromSeconds(period - (long)(ServerClock.Now - updated).TotalSeconds % period);
        return ScreenLooks.Localize("UI_LOBBY_AP_AutoRecoverCountDown", left.Minutes, left.Seconds);
    }
}

/// <summary>How far today's standing mission has come; the way to all missions.</summary>
public sealed class UILobbyMissionWidget : Behaviour
{
    [Bind(Optional = true)] public ZorvButton? enterButton;
    [Bind] public Label countLabel = null!;

    /// <summary>Seen while its reward waits.</summary>
    [Bind(Optional = true)] public SceneObject? tweener;
    [Bind(Optional = true)] public SceneObject? reddot;

    protected override void OnCreate()
    {
        enterButton?.onClick.Add(static () => UIManager.Instance.OpenAsync(nameof(UIMission)));
        // OnEnable alone would miss a list that arrives while the lobby is already open.
        this.Hear<MissionListResponseMessage>(_ => Refresh());
    }

    protected override void OnEnable() => Refresh();

    public void Refresh()
    {
        if (DataManager.Get<MissionData>() == null)
            return;
        var missions = ZorvAccount.Instance.Mission;
        // Only the first visible mission of the category is shown. When there is none, the label
        // and the tweener stay as they were, but the red dot below is still brought up to date.
        if (missions.GetVisibleMissionContents(MissionCategory.DailyFixed).FirstOrDefault() is MissionContentBase daily)
        {
            countLabel.Text = string.Create(CultureInfo.InvariantCulture, $"{daily.CurrentCount}/{daily.CompleteCount}");
            if (tweener != null)
                tweener.SetActive(daily is { Complete: true, IsHistory: false });
        }
        if (reddot != null)
            reddot.SetActive(missions.ShowRedDot);
    }
}

/// <summary>Small pictures beside the recruitment's button that take turns: limited, a festival, new, free, or by choice.</summary>
public sealed class UILobbyGachaTag : Behaviour
{
    private const string Words = "uis/00_images/imagefont/";

    [Bind] public Picture firstTagTexture = null!;
    [Bind] public Picture secondTagTexture = null!;
    [Bind(Optional = true)] public TweenAlpha? firstTagTweenAlpha;
    [Bind(Optional = true)] public TweenAlpha? secondTagTweenAlpha;
    [Bind(Optional = true)] public TweenScale? firstTagTweenScale;
    [Bind(Optional = true)] public TweenScale? secondTagTweenScale;

    /// <summary>
    /// Holds the pictures that are on neither slot. With A, B and C, A and B are on the slots and C
    /// waits here; when A has faded it goes in behind C, and C takes its slot.
    /// </summary>
    private readonly Queue<Texture> tagTextureQueue = [];

    /// <summary>Pictures that were asked for by an earlier refresh come too late.</summary>
    private int refreshes;

    protected override void OnCreate()
    {
        // The two fades keep each other going: when one ends, its slot gets the next picture and
        // the other slot's tweens start. Nothing else drives the turns after CoLoad has started
        // the first fade.
        firstTagTweenAlpha?.OnFinished.Add(new EventCall(() => TakeTurns(firstTagTexture, secondTagTweenAlpha, secondTagTweenScale)));
        secondTagTweenAlpha?.OnFinished.Add(new EventCall(() => TakeTurns(secondTagTexture, firstTagTweenAlpha, firstTagTweenScale)));
    }

    /// <summary>
    /// Raising the counter makes a CoLoad that is still waiting discard its pictures. The slots
    /// must lose their textures too, or SetNextTagTexture would put the old ones back into the
    /// queue.
    /// </summary>
    public void ClearTags()
    {
        refreshes++;
        tagTextureQueue.Clear();
        foreach (var slot in new[] { firstTagTexture, secondTagTexture })
        {
            slot.SceneObject.SetActive(false);
            slot.Texture = null;
        }
        foreach (var tween in new Tween?[] { firstTagTweenAlpha, secondTagTweenAlpha, firstTagTweenScale, secondTagTweenScale })
            if (tween != null)
                tween.Stop();
    }

    /// <summary>
    /// Clearing comes first because it raises the counter that is handed to the new routine. The
    /// addresses are gathered into an array at once, so language and banners are those of this
    /// moment, not of a later frame.
    /// </summary>
    public void RefreshTags()
    {
        ClearTags();
        if (DataManager.Has<ShopData>())
            StartRoutine(CoLoad([.. FindTags()], refreshes));
    }

    /// <summary>
    /// The order of the yields is the order in which the pictures take turns. Tags are gathered in
    /// a set, so several banners with the same tag give one picture.
    /// </summary>
    private static IEnumerable<string> FindTags()
    {
        var shown = ManagementDataRepository.Instance.Data?.GachaProbabilityDisplay ?? [];
        var open = UIService.GetActiveGachaList(true);
        // An entry from the management data that names the same banner overrides the banner's own
        // tag. Without such an entry, or with -1 in it, the banner's own tag counts.
        var tags = open.Select(banner =>
            Array.Find(shown, entry => entry.LinkedLobbyBannerId == banner.LinkedRobbyBannerId) is { GachaDisplayTag: not -1 } entry
            ? (GachaDisplayTag)entry.GachaDisplayTag : banner.DisplayTag).ToHashSet();
        var isFree = open.Any(static banner => UIGachaBannerTab.HasFreeDraw(banner.Id));
        var language = GameSetting.Language;
        if (tags.Contains(GachaDisplayTag.Limited))
            yield return $"{Words}imgfont_confirmation_limit_{language}";
        if (tags.Contains(GachaDisplayTag.Fes))
            yield return $"{Words}ImgFont_Fes_{language}";
        if (tags.Contains(GachaDisplayTag.New))
            yield return $"{Words}ImgFont_1st_New_{language}";
        if (isFree)
            yield return $"{Words}imgfont_1st_free_1_{language}";
        if (tags.Contains(GachaDisplayTag.SelectRecruit))
            yield return $"{Words}imgfont_selectrecruit_{language}";
    }

    private IEnumerator CoLoad(string[] addresses, int refresh)
    {
        // All requests are made before the first wait, then awaited one after another, so the
        // queue follows the order of the addresses and not that in which the loads finish.
        foreach (var load in Array.ConvertAll(addresses, static address =>
            new Answer<Texture?>(done => ResourceService.LoadAsync(address, done))))
        {
            yield return load;
            // A picture that couldn't be loaded is left out. The counter is compared after each
            // wait because the queue may by now belong to a later refresh.
            if (load.Value is Texture picture && refresh == refreshes)
                tagTextureQueue.Enqueue(picture);
        }
        if (refresh != refreshes || tagTextureQueue.Count == 0)
            yield break;
        // Must be counted before the slots take pictures out. A single picture pulses in a loop
        // and no fade is started, so no turn is ever taken; with two or more the scale plays once
        // per turn.
        var isAlone = tagTextureQueue.Count < 2;
        SetNextTagTexture(firstTagTexture);
        if (firstTagTweenScale != null)
            firstTagTweenScale.Wrap = isAlone ? WrapMode.Loop : WrapMode.Once;
        PlayTweener(firstTagTweenScale);
        firstTagTexture.Alpha = 1;
        if (isAlone)
            yield break;
        SetNextTagTexture(secondTagTexture);
        // Active but invisible until the end of the first fade starts the second slot's tweens.
        secondTagTexture.Alpha = 0;
        PlayTweener(firstTagTweenAlpha);
    }

    /// <summary>The one that was seen goes to the end of the queue.</summary>
    public void SetNextTagTexture(Picture slot)
    {
        // Put in before the next is taken out: with an otherwise empty queue the slot gets its own
        // picture back instead of going blank. A slot that has none and finds none is hidden.
        if (slot.Texture is Texture seen)
            tagTextureQueue.Enqueue(seen);
        if (tagTextureQueue.TryDequeue(out var next))
            slot.Texture = next;
        slot.SceneObject.SetActive(slot.Texture != null);
    }

    private void TakeTurns(Picture gone, Tween? alpha, Tween? scale)
    {
        SetNextTagTexture(gone);
        PlayTweener(alpha);
        PlayTweener(scale);
    }

    private static void PlayTweener(Tween? tween)
    {
        if (tween == null)
            return;
        tween.PlayForward();
        tween.ResetToBeginning();
    }
}
