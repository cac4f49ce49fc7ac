/*
 * Pauses the run and offers upgrades on a row of cards, of which one has to be taken. Opening
 * clears the last choice, asks the manager for as many upgrades as there are cards, and fills
 * them. A click on a card reports to SelectGeas, which marks it and reveals the OK button. OK
 * gives the upgrade to the player, then CoGeasSelect plays the leaving animations, closes the
 * screen, which resumes the run, and invokes the callback set through OnGeasSelect.
 */
using System.Collections;
using Zorv.MinigameShooting;

namespace Zorv.Screens;

/// <summary>A street is cleared: the player takes one of three upgrades. The run stands still meanwhile.</summary>
public sealed class UIMiniGameShootingGeasSelect : UIBase
{
    private const string Open = "UIAni_MiniGameShootingGeasSelect", Leave = "UIAni_MiniGameShootingGeasSelect_R";

    [Bind] public UIGeas[] UIGeas = [];
    [Bind] public ZorvButton OKButton = null!;
    [Bind] public SceneObject ButtonDisable = null!;

    private Action? selectGeasCallback;
    private UIGeas? selectGeasId;

    public override bool HasBGM => false;

    protected override void OnCreate()
    {
        base.OnCreate();
        OKButton.onClick.Add(OnClickOK);
    }

    /// <summary>
    /// Keeps one callback: a later call replaces the earlier one.
    /// </summary>
    public void OnGeasSelect(Action callBack) => selectGeasCallback = callBack;

    public override IEnumerator Co_Loading()
    {
        // CoGeasSelect leaves the player on the closing clip, so the opening clip is put back
        // before the base loading runs.
        ChangeUIAni!.Clip = ChangeUIAni[Open]?.Clip;
        foreach (var card in UIGeas)
            card.ResetAni();
        yield return base.Co_Loading();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Without this the card of the last street would still count as chosen, and OnClickOK
        // would accept it.
        selectGeasId = null;
        Show(null);
        MGSManager.Instance.Pause(true);
        Offer(MGSManager.Instance.GetGeasOffer(UIGeas.Length));
    }

    private void Offer(MiniGameShootingGeasExcel[] rows)
    {
        for (var i = 0; i < UIGeas.Length; i++)
        {
            // An offer may be shorter than the row: with 2 upgrades for 3 cards, the third card is
            // hidden and keeps its old data.
            UIGeas[i].SceneObject.SetActive(i < rows.Length);
            if (i < rows.Length)
                UIGeas[i].Initialize(this, rows[i]);
        }
    }

    public override void OnClosed()
    {
        base.OnClosed();
        // Resumes what OnOpened paused, unless the manager went away together with the run.
        if (MGSManager.IsAlive)
            MGSManager.Instance.Pause(false);
    }

    /// <summary>One has to be taken: the exits open afterwards.</summary>
    public override void OnBack()
    {
    }

    public void SelectGeas(UIGeas geasUI)
    {
        selectGeasId = geasUI;
        Show(geasUI);
    }

    /// <summary>
    /// Null means nothing is chosen: no card is marked, and the disabled picture stands in for the
    /// OK button.
    /// </summary>
    private void Show(UIGeas? selected)
    {
        foreach (var card in UIGeas)
            card.SelectToggle(card == selected);
        OKButton.SceneObject.SetActive(selected != null);
        ButtonDisable.SetActive(selected == null);
    }

    public void OnClickOK()
    {
        if (selectGeasId == null)
            return;
        // With no player left nothing is added, but the screen still closes and the callback still
        // runs.
        MGSManager.Instance.Player?.AddGeas(selectGeasId.GeasId);
        // Runs on the manager instead of this screen, since the routine closes the screen and must
        // live on to invoke the callback.
        MGSManager.Instance.StartRoutine(CoGeasSelect());
    }

    public IEnumerator CoGeasSelect()
    {
        // Input is held while the animations play, so the choice can't be changed or confirmed
        // again. The block ends before the callback, which therefore runs without this hold.
        using (InputProtecter.Hold(InputLayer.Temp1))
        {
            ChangeUIAni!.Play(Leave);
            foreach (var card in UIGeas)
                card.PlayGeasSelectAni(card == selectGeasId);
            yield return ChangeUIAni.Wait();
            // The cards all started together, so waiting for them one after another takes as long
            // as the longest, not the sum.
            foreach (var card in UIGeas)
                yield return card.ani.Wait();
            // The screen may have been destroyed during the waits; the callback is invoked even
            // then.
            if (this != null)
                UIManager.Instance.Close(this);
        }
        selectGeasCallback?.Invoke();
    }

    public override void SampleLoading() => RunSample.Stand();

    public override void SampleOpened()
    {
        var rows = MiniGameShootingData.Load().GetGeasExcelEnumerable().ToArray();
        // The fixed indices need a table of at least 16 rows.
        Offer([rows[5], rows[6], rows[15]]);
        SelectGeas(UIGeas[1]);
    }
}

/// <summary>One of the upgrades that are offered.</summary>
public sealed class UIGeas : Behaviour
{
    private const string Taken = "UIAni_MiniGameShootingGeas_Select", Left = "UIAni_MiniGameShootingGeas_FadeOut";

    [Bind] public ZorvButton Button = null!;
    [Bind] public Label NameLabel = null!;
    [Bind] public Label DescLabel = null!;
    [Bind] public UIGeasPacel GeasParcel = null!;
    [Bind] public SceneObject ActionTag = null!;
    [Bind] public SceneObject EffectTag = null!;
    [Bind] public SceneObject Select = null!;
    [Bind] public ClipPlayer ani = null!;

    private UIMiniGameShootingGeasSelect parent = null!;

    /// <summary>
    /// The row's UniqueId, which OnClickOK hands to the player; the texts are looked up by GeasType
    /// instead.
    /// </summary>
    public long GeasId { get; set; }

    protected override void OnCreate() => Button.onClick.Add(OnClickButton);

    public void Initialize(UIMiniGameShootingGeasSelect ui, MiniGameShootingGeasExcel excel)
    {
        parent = ui;
        GeasId = excel.UniqueId;
        NameLabel.Text = ScreenLooks.Localize($"UI_MINIGAMESHOOTING_GEAS_NAME_{excel.GeasType}");
        DescLabel.Text = ScreenLooks.Localize($"UI_MINIGAMESHOOTING_GEAS_DESC_{excel.GeasType}");
        GeasParcel.Initialize(excel);
        var isEffect = MGSLogicService.IsEffectGeas(excel.GeasType);
        ActionTag.SetActive(!isEffect);
        EffectTag.SetActive(isEffect);
    }

    public void SelectToggle(bool on) => Select.SetActive(on);

    public void ResetAni() => Utility.SampleAnimation(ani, Taken, 0);

    public void PlayGeasSelectAni(bool select)
    {
        // Cards beyond the offer are inactive and have nothing to play.
        if (SceneObject.ActiveInHierarchy)
            ani.Play(select ? Taken : Left);
    }

    public void OnClickButton() => parent.SelectGeas(this);
}

/// <summary>An upgrade's icon, in the frame of its kind.</summary>
public sealed class UIGeasPacel : Behaviour
{
    [Bind] public SceneObject GeasAction = null!;
    [Bind] public SceneObject GeasEffect = null!;
    [Bind] public Picture ActionTexture = null!;
    [Bind] public Picture EffectTexture = null!;

    public void Initialize(MiniGameShootingGeasExcel excel)
    {
        // Exactly one of the two frames is shown, and the icon goes to the picture inside that
        // one.
        var isEffect = MGSLogicService.IsEffectGeas(excel.GeasType);
        GeasAction.SetActive(!isEffect);
        GeasEffect.SetActive(isEffect);
        UIService.SetUITexture(isEffect ? EffectTexture : ActionTexture, excel.Icon ?? "", "");
    }
}
