/*
 * Shows one card of the hand and turns touches into aiming. Apply queues what happens to the card,
 * and CoShowEvents plays it through React one event at a time, so the picture may lag behind the
 * battle. Update weighs the shown card against the player's cost and its owner's condition to
 * choose the face and fill the gauge. OnPress and OnDragOut lead to OnExecute, which asks CanClick
 * and then starts bullet time, shows a toast or does nothing. Initialize has to run for a battle
 * first, because it fetches the card manager without which the card stays idle.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>A card of the player's hand in battle: a tap on it, or a drag out of it, begins to aim its skill.</summary>
public sealed class UISkillCard : Behaviour, ITouchHandler
{
    private const string CreateAni = "Support_Skill_Create_New", DisappearAni = "Support_Skill_Disappear_New",
        ChangeAni = "Support_Skill_Change_New";

    public enum UseType { CanUse, CanNotUse, NotEnoughCost, InvalidStatus, OnTSS }

    [Bind] public Picture[] CharTextures = [];
    [Bind] public Label[] CostLabels = [];
    [Bind(Optional = true)] public Label[] RemainCountLabels = [];
    [Bind(Optional = true)] public Sprite? GaugeSprite, NormalBg, CostBg;
    [Bind] public TweenPosition TweenPosition = null!;
    [Bind(Optional = true)] public SceneObject? WaitingParticle, Cancel, CostChanged;
    [Bind] public SceneObject Enable = null!;
    [Bind] public SceneObject Disable = null!;
    [Bind(Optional = true)] public Label? NameLabel;

    /// <summary>
    /// Events gather here even while the card is disabled, as Apply does no more than enqueue.
    /// </summary>
    private readonly Queue<SkillCardEventArgs> snapshotQueue = [];
    private ZorvBattleTask? task;
    private ClipPlayer? anim;
    /// <summary>
    /// The state of the last event shown. Update goes by this one to match the picture, while
    /// CanClick asks the card for its real state.
    /// </summary>
    private SkillCardState curState;
    private Routine? queueRoutine;
    /// <summary>
    /// The first means that the skill is on its way and the card stays lifted; the second, that a
    /// press began here and hasn't been spent on a drag.
    /// </summary>
    private bool isWaiting, isPressStarted;

    public SkillCard? SkillCard { get; private set; }

    public PlayerSkillCardManager? skillCardManager { get; private set; }

    public bool Selected { get; private set; }

    public bool isTweenPlaying { get; private set; }

    public ZorvBattleTask zorvBattleTask => task ??= TaskManager.Instance.GetTask<ZorvBattleTask>()!;

    private BattleSceneHandler? Scene => zorvBattleTask.Handler is BattleSceneHandler handler && handler != null ? handler : null;

    protected override void OnCreate()
    {
        anim = GetComponent<ClipPlayer>();
        // Update and the event queue hold back while this flag is up, so the end of the tween has
        // to lower it.
        TweenPosition.OnFinished.Add(new EventCall(() => isTweenPlaying = false));
    }

    protected override void OnEnable()
    {
        // Before the coroutine starts, or it would play the clips of cards that are long gone.
        ForgetOldCards();
        queueRoutine = StartRoutine(CoShowEvents());
    }

    /// <summary>Cards that came and went while the hand was hidden.</summary>
    private void ForgetOldCards()
    {
        var events = snapshotQueue.ToList();
        // For InHand, Used, InHand, CoolTimeComplete the last arrival is at index 2, so two events
        // go and the second card's arrival comes first. With no arrival in the queue the index is
        // -1 and everything is kept.
        for (var i = events.FindLastIndex(static happened => happened.State is SkillCardState.InHand
            or SkillCardState.Switched); i > 0; i--)
            snapshotQueue.Dequeue();
    }

    protected override void OnDisable()
    {
        // Events not yet begun stay in the queue for the next OnEnable.
        StopRoutine(queueRoutine);
        ResetTween();
        anim?.Stop();
        HideAll();
    }

    public void Initialize()
    {
        // What the last battle still had to show.
        snapshotQueue.Clear();
        SkillCard = null;
        isPressStarted = false;
        ResetTween();
        HideAll();
        // A small deck never fills every place.
        TweenPosition.SceneObject.SetActive(false);
        foreach (var picture in CharTextures)
            picture.Texture = null;
        foreach (var label in RemainCountLabels)
            label.SceneObject.SetActive(false);
        // Null without a battle or with another kind of manager; Update then keeps the gauge empty
        // and CanClick refuses.
        skillCardManager = zorvBattleTask.Battle?.PlayerGroup.GetSkillCardManager(0, TacticEntityType.Student) as PlayerSkillCardManager;
    }

    private void HideAll()
    {
        Enable.SetActive(false);
        Disable.SetActive(false);
        HideMarks();
    }

    private void HideMarks()
    {
        Utility.SetActive(WaitingParticle, false);
        Utility.SetActive(Cancel, false);
    }

    private void ResetTween()
    {
        TweenPosition.Stop();
        TweenPosition.ResetToBeginning();
        TweenPosition.Factor = 0;
        TweenPosition.Sample(0);
        // Lowered by hand, so that nobody waits for the end of a tween that was stopped.
        isTweenPlaying = false;
        Selected = false;
    }

    // What happens to the card, shown one after another.

    public void Apply(SkillCardEventArgs snapshot) => snapshotQueue.Enqueue(snapshot);

    public void ClearSnapshot() => snapshotQueue.Clear();

    private IEnumerator CoShowEvents()
    {
        while (true)
        {
            while (snapshotQueue.TryDequeue(out var next))
            {
                // A card finishes its movement before its own next event is shown. An event of
                // another card doesn't wait for it.
                while (isTweenPlaying && SkillCard == next.SkillCard)
                    yield return null;
                // Set before the clip plays, so that Update already follows the new state during
                // it.
                curState = next.State;
                if (React(next.SkillCard, next.State) is string clip)
                    yield return Play(clip);
                // After the clip, because the card must still be visible while it disappears.
                if (next.State is SkillCardState.Used or SkillCardState.Disabled)
                {
                    Enable.SetActive(false);
                    Disable.SetActive(false);
                }
            }
            // Hands control back once the queue is empty; the endless loop would otherwise never
            // let the picture go on.
            yield return null;
        }
    }

    /// <summary>The clip that shows it, if there is one.</summary>
    private string? React(SkillCard card, SkillCardState state)
    {
        switch (state)
        {
            // A card with no uses left isn't taken into the hand and falls through to the default,
            // without a clip.
            case SkillCardState.InHand when card.SkillRemainCount != 0:
                Take(card);
                return CreateAni;
            case SkillCardState.Switched when card.SkillRemainCount != 0:
                Take(card);
                return ChangeAni;
            case SkillCardState.Used or SkillCardState.Disabled:
                // Read before SkillCard is cleared below. It asks the card that is shown, and one
                // that is used up goes without the disappearing clip.
                var isUsedUp = state == SkillCardState.Disabled && SkillCard is { SkillRemainCount: 0 };
                isWaiting = false;
                HideMarks();
                ResetTween();
                SkillCard = null;
                return isUsedUp ? null : DisappearAni;
            case SkillCardState.CoolTimeComplete:
                isWaiting = false;
                HideMarks();
                SelectCard(false);
                return null;
            case SkillCardState.Waiting:
                isWaiting = true;
                Utility.SetActive(WaitingParticle, true);
                // Keeps the card lifted while its skill is on the way. CoolTimeComplete puts it
                // back.
                SelectCard(true);
                return null;
            default:
                return null;
        }
    }

    private void Take(SkillCard card)
    {
        HideMarks();
        // Initialize switched this off, and the first card that arrives brings it back. The card
        // starts with its disabled face until Update finds it ready.
        TweenPosition.SceneObject.SetActive(true);
        Enable.SetActive(false);
        Disable.SetActive(true);
        SkillCard = card;
        isWaiting = false;
        isPressStarted = false;
        ResetTween();
        foreach (var label in RemainCountLabels)
        {
            // Three uses left show x3. A negative count passes the test for zero in React but
            // shows no number.
            label.SceneObject.SetActive(card.SkillRemainCount >= 1);
            label.Text = string.Create(CultureInfo.InvariantCulture, $"x{card.SkillRemainCount}");
        }
        var row = card.SkillData.Excel;
        if (NormalBg != null)
            NormalBg.Color = UIService.GetSkillBGColor(row.BulletType);
        if (CostBg != null)
            CostBg.Color = UIService.GetSkillCostBgColor(row.BulletType);
        if (NameLabel != null)
            NameLabel.Text = DataManager.Need<LocalizeEtcData>().GetSkillName(row.LocalizeSkillId);
        var path = PictureOf(card);
        foreach (var picture in CharTextures)
            UIService.SetSkillCardParcelTexture(picture, path);
        // After SkillCard is set, since it reads the card from there.
        RefreshSkillCost();
    }

    private static string PictureOf(SkillCard card)
    {
        var row = DataManager.Need<CharacterData>().GetCharacterData(card.CharacterId);
        if (card.IsFormConversed && !string.IsNullOrEmpty(row.TextureSkillCardForFormConversion))
            return row.TextureSkillCardForFormConversion;
        // The slot's distance from ExSkill01 picks the picture. With two pictures, distance 1
        // takes the second, while 2 or a negative distance falls back to the first. A row without
        // pictures gives an empty path.
        var index = card.SkillSlot - SkillSlot.ExSkill01;
        return row.TextureSkillCardLength == 0 ? "" : row.TextureSkillCard(index >= 0 && index < row.TextureSkillCardLength ? index : 0);
    }

    private IEnumerator Play(string clip)
    {
        // A missing clip ends at once, so the events behind it aren't held up.
        if (anim == null || !anim.Has(clip))
            yield break;
        anim.Play(clip);
        yield return anim.Wait(clip);
    }

    /// <summary>Lifts it out of the hand, or puts it back.</summary>
    public void SelectCard(bool select)
    {
        // Without this, a repeated call would raise isTweenPlaying and play the movement again for
        // a card that is already in place.
        if (select == Selected)
            return;
        Selected = select;
        isTweenPlaying = true;
        TweenPosition.Play(select);
        Utility.SetActive(Cancel, select);
    }

    // Each picture.

    protected override void Update()
    {
        if (SkillCard is not SkillCard card || skillCardManager is not PlayerSkillCardManager manager)
        {
            Fill(0);
            return;
        }
        // Before the returns below, so the number stays current while the card moves or cools
        // down.
        RefreshSkillCost();
        if (isTweenPlaying)
            return;
        if (curState != SkillCardState.CoolTimeComplete)
        {
            Fill(0);
            return;
        }
        var price = PriceOf(card, manager);
        var isDimmed = IsDimmed();
        if (!manager.CanPay(card))
        {
            Enable.SetActive(false);
            Disable.SetActive(true);
            // The gauge shows how much of the price is already there.
            Fill(manager.FreeCost / price);
        }
        else
        {
            // The owner lost the ability to act while the player was aiming, so the card goes down
            // and the aim ends with it.
            if (isDimmed && Selected && Scene is { IsBulletTime: true } scene)
            {
                SelectCard(false);
                scene.CancelBulletTime();
            }
            Fill(1);
            Enable.SetActive(!isDimmed);
            // A dimmed card whose owner is a dead character shows neither face.
            Disable.SetActive(isDimmed && card.OwnerEntity is not Character { Alive: false });
        }
    }

    private void Fill(float share)
    {
        if (GaugeSprite != null)
            GaugeSprite.FillAmount = UISkillCostGauge.Whole(share);
    }

    private static int PriceOf(SkillCard card, PlayerSkillCardManager manager) =>
        SkillCardService.GetSkillCost(manager.CurCost, card, manager.FeverTarget, false, card.IsNPCCard);

    private void RefreshSkillCost()
    {
        if (SkillCard is not SkillCard card || skillCardManager is not PlayerSkillCardManager manager)
            return;
        var price = PriceOf(card, manager);
        // A price below 1 isn't written; the card's own cost stands there instead.
        var text = (price >= 1 ? price : card.Cost).ToString(CultureInfo.InvariantCulture);
        var isNew = false;
        foreach (var label in CostLabels)
        {
            // The old text serves as memory of the last number, so no separate field is needed.
            isNew |= label.Text != text;
            label.Text = text;
        }
        // Extra cost counts once the whole points exceed the card's cost: with cost 3 and extra 1,
        // 4.6 points count as 4 and mark it, while 3.9 count as 3 and don't. A cost that differs
        // from OriginalCost marks it regardless.
        var isUnusual = card.ExtraCost >= 1 && (int)manager.CurCost > card.Cost || card.OriginalCost != card.Cost;
        Utility.SetActive(CostChanged, isUnusual);
        // This runs with each Update, so the pulse must wait for a changed number or it would
        // restart all the time.
        if (!isNew || !isUnusual || CostChanged == null || CostChanged.GetComponent<TweenScale>() is not TweenScale pulse)
            return;
        pulse.ResetToBeginning();
        pulse.PlayForward();
    }

    /// <summary>The card's owner can't use the skill now.</summary>
    private bool IsDimmed() => SkillCard switch
    {
        CharacterSkillCard own => !isWaiting && !own.Character.CanUseSkill(own.BehaviorType),
        SupportSkillCard support => !support.SupportActor.CanUseSkill(support),
        _ => false,
    };

    // Using it.

    public void OnPress(bool press)
    {
        // A tap acts when the finger is lifted, and just if the press is still unspent; OnDragOut
        // may have used it.
        if (!press && isPressStarted)
            OnExecute(isPressed: false);
        if (press)
            isPressStarted = true;
    }

    /// <summary>The finger that leaves the card goes on aiming.</summary>
    public void OnDragOut(SceneObject left)
    {
        // Something has opened while the finger rested here: it chose nothing.
        if (!InterfaceInput.IsAllowed)
            isPressStarted = false;
        if (left != SceneObject || !isPressStarted)
            return;
        // Tells the aim that the finger is still down, unlike the tap in OnPress.
        OnExecute(isPressed: true);
        // Lifting the finger ends this aim, and begins none when it was given up before.
        if (Scene is { IsBulletTime: true })
            isPressStarted = false;
    }

    public bool CanUse => CanClick() == UseType.CanUse;

    /// <summary>The card lies in the hand again at once, and the finger that rests on it chooses nothing.</summary>
    public void LetGo()
    {
        isPressStarted = false;
        // One that is being used stays lifted.
        if (isWaiting)
            return;
        ResetTween();
        Utility.SetActive(Cancel, false);
    }

    private UseType CanClick()
    {
        // Reasons that are refused in silence come before the cost, so the player isn't told about
        // missing points where the card couldn't be used anyway. An aim that is already running
        // also refuses a second one.
        if (IsDimmed() || isTweenPlaying || SkillCard is not { State: SkillCardState.CoolTimeComplete } card || isWaiting
            || skillCardManager is not PlayerSkillCardManager manager
            || Scene is not { IsBulletTime: false, Battle: Battle battle } || battle.BattleType == BattleTypes.Arena
            || DataManager.Need<GroundData>().TryGetValue(battle.GroundId, out var ground) && ground.ForcedSkillUse == TacticSkillUse.Auto
            || UIManager.Instance.IsOpened(nameof(UIScenarioNew)))
            return UseType.CanNotUse;
        if (!manager.CanPay(card))
            return UseType.NotEnoughCost;
        // Support cards skip these questions, which concern a character on the field.
        if (card is CharacterSkillCard { Character: var owner })
        {
            if (owner.IsInteractWithTSS)
                return UseType.OnTSS;
            if (!owner.IsUseSkillAvailableStatus(card.BehaviorType))
                return UseType.CanNotUse;
        }
        // Both must hold: the pause menu is open and the time really stands still.
        return UIManager.Instance.IsOpened<UIPause>() && TimeScaleService.IsPaused ? UseType.CanNotUse : UseType.CanUse;
    }

    private void OnExecute(bool isPressed)
    {
        // CanNotUse has no case, so such a touch has no effect and no message.
        switch (CanClick())
        {
            case UseType.CanUse:
                SelectCard(true);
                // CanClick has just made sure that both the scene and the card are there.
                Scene!.StartBulletTime(SkillCard!, isPressed);
                break;
            case UseType.NotEnoughCost:
                Refuse("Combat_SkillCancel_NotSkillCost");
                break;
            case UseType.OnTSS:
                Refuse("Combat_SkillCancel_NotUsedOnBoard");
                break;
        }
    }

    private void Refuse(string toast)
    {
        Utility.SetActive(Cancel, false);
        TaskManager.Instance.GetTask<ToastTask>()?.ShowToast(toast);
    }

    internal void Sample(int index)
    {
        string[] who = ["Isolde", "Tomo", "Mirae"];
        foreach (var picture in CharTextures)
            UIService.SetSkillCardParcelTexture(picture, $"UIs/02_Tactics/01_Character/Skill_Portrait_{who[index % who.Length]}");
        foreach (var label in CostLabels)
            label.Text = $"{4 - index}";
        // Index 0 gives a disabled card with cost 4, and index 3 an enabled one with cost 1 that
        // uses the first portrait again.
        Enable.SetActive(index > 0);
        Disable.SetActive(index == 0);
        Fill(0.8f);
    }
}
