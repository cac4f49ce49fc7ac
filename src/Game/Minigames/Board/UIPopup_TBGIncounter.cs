/*
 * Shows an encounter of the board game and sends the player's answers to the shared TBGTask. The
 * campaign screen first asks IsThrowing, which plays the dice of a new outcome, and calls SetData
 * once they lie still. SetData takes the outcome out of the task, so that it is told once, then
 * lays out texts, rows and buttons by the kind and stage of the encounter. The buttons only send
 * requests; the next SetData shows what came of them. When the encounter has ended, the popup
 * closes at once, or after its last sentence is confirmed.
 */
using System.Collections;

namespace Zorv.Minigames;

/// <summary>One of the answers to an encounter, with the dice that it needs.</summary>
public sealed class UITBGSelectLabel : Behaviour
{
    [Bind] public ZorvToggle ToggleSelect = null!;
    [Bind] public SceneObject SetNoDice = null!, SetWithDice = null!;
    [Bind] public Label[] Labels = [];
    [Bind] public Label DiceInfo = null!;
    [Bind] public ZorvButton Row = null!;

    /// <summary>
    /// A tap on the row can only switch its toggle on, so tapping the chosen row again does not
    /// leave the player without a choice. The popup listens to the toggle and clears the other
    /// rows.
    /// </summary>
    protected override void OnStart() => Row.onClick.Add(() => ToggleSelect.Value = true);

    /// <summary>What is said before anything is decided. The first answer is always there.</summary>
    public void SetStory(TBGEncounterInfo info, int index)
    {
        // Only three answers have a text here. Any further row gets an empty key and is hidden
        // below.
        var key = index switch
        {
            0 => info.BeforeStoryOption1Localize,
            1 => info.BeforeStoryOption2Localize,
            2 => info.BeforeStoryOption3Localize,
            _ => "",
        };
        // With texts for the first two answers, rows 0 and 1 show and row 2 is hidden. Row 0 shows
        // even without a text, because the popup preselects it.
        SceneObject.SetActive(index == 0 || !string.IsNullOrEmpty(key));
        ActivateSet(false);
        SetLabel(key);
    }

    /// <summary>
    /// A null option hides the row and leaves its old texts in place, unseen. A dice count above 0
    /// picks the set with dice: 7 shows that set and writes "7", while 0 shows the set without
    /// dice.
    /// </summary>
    public void SetOption(TBGEncounterOptionInfo? option)
    {
        SceneObject.SetActive(option != null);
        if (option == null)
            return;
        ActivateSet(option.OptionSuccessOrHigherDiceCount > 0);
        SetLabel(option.OptionTitleLocalize);
        DiceInfo.Text = $"{option.OptionSuccessOrHigherDiceCount}";
    }

    public void ActivateSet(bool withDice)
    {
        SetNoDice.SetActive(!withDice);
        SetWithDice.SetActive(withDice);
    }

    /// <summary>
    /// An empty key clears the labels without a lookup. Each label in the list gets the same text.
    /// </summary>
    public void SetLabel(string? key)
    {
        var text = string.IsNullOrEmpty(key) ? "" : ScreenLooks.Localize(key);
        foreach (var label in Labels)
            label.Text = text;
    }
}

/// <summary>What the dice must show in a fight.</summary>
public sealed class UITBGBattleInfo : Behaviour
{
    [Bind] public Label TargetSuccessLabel = null!, TargetGreatSuccessLabel = null!, TargetRunawayLabel = null!;

    /// <summary>
    /// The targets come from option 0 of the encounter's option group. If the info, the group or
    /// that option is missing, the labels keep what they showed before.
    /// </summary>
    public void SetBattleEncounterData(TBGBattleEncounterDB encounter)
    {
        if (encounter.EncounterInfo is not TBGEncounterInfo info || !DataManager.Need<MiniGameTableBoardData>()
            .TryGetEncounterOptionInfoByOptionGroupId(info.OptionGroupId, out var options) || !options.TryGetValue(0, out var row))
            return;
        TargetSuccessLabel.Text = $"{row.OptionSuccessOrHigherDiceCount}";
        TargetGreatSuccessLabel.Text = $"{row.OptionGreatSuccessOrHigherDiceCount}";
        TargetRunawayLabel.Text = $"{row.RunawayOrHigherDiceCount}";
    }
}

/// <summary>
/// What the piece has met, what the player may answer, and what the dice made of it. It stays until its last sentence has been read.
/// </summary>
public sealed class UIPopup_TBGIncounter : UIBase
{
    [Bind(Optional = true)] public SceneObject?[] IconTitle = [];
    [Bind] public Label LabelTitle = null!, LabelInfoTitle = null!;
    [Bind] public Picture EncounterBg = null!, EncounterImage = null!;
    [Bind] public SceneObject SelectSet = null!;
    [Bind] public List<UITBGSelectLabel> SelectLabels = [];
    [Bind] public List<SceneObject> BattleInfoSet = [];
    [Bind] public SceneObject ButtonSet1 = null!, ButtonSet2 = null!;
    [Bind] public ZorvButton NextButton = null!, RunButton = null!, FightButton = null!;
    [Bind] public UITBGDiceTray DiceTray = null!;

    private TBGEncounterDB? encounterDB;
    /// <summary>
    /// The row switched on last. It is written only by Choose, and goes out as the answer of the
    /// next button and of a box that is opened.
    /// </summary>
    private int selectIndex;

    /// <summary>The box that was opened by itself: each refresh would ask again.</summary>
    private TBGTreasureBoxEncounterDB? opened;
    /// <summary>
    /// The outcome whose dice have been thrown already. It keeps a second call of IsThrowing from
    /// starting the same throw again.
    /// </summary>
    private TBGOutcome? thrown;
    /// <summary>
    /// Set by the fight button and used up by the next battle layout after the story stage, which
    /// then rolls without a further press.
    /// </summary>
    private bool isFightAsked;
    /// <summary>
    /// Set by SetData alone. From then on the next button closes the popup in place of sending an
    /// answer.
    /// </summary>
    private bool isOver;

    private static TBGTask Task => TaskManager.Instance.GetOrAddTask<TBGTask>();

    protected override void OnCreate()
    {
        base.OnCreate();
        for (var i = 0; i < SelectLabels.Count; i++)
        {
            // The handlers need a copy of their own: a for loop has one variable, so all of them
            // would otherwise see its last value, the row count.
            var index = i;
            SelectLabels[i].ToggleSelect.OnChanged += (_, isOn) => Choose(index, isOn);
        }
        NextButton.onClick.Add(OnNextButtonClick);
        RunButton.onClick.Add(OnRunButtonClick);
        FightButton.onClick.Add(OnFightButtonClick);
    }

    private void Choose(int index, bool isOn)
    {
        // Clearing the other rows below can bring their handlers back here with false. Returning
        // at once keeps the new index and ends the chain.
        if (!isOn)
            return;
        selectIndex = index;
        for (var i = 0; i < SelectLabels.Count; i++)
            if (i != index && SelectLabels[i].ToggleSelect.Value)
                SelectLabels[i].ToggleSelect.Value = false;
    }

    /// <summary>The map waits for an answer.</summary>
    public override void OnAndroidBackButton()
    {
    }

    public override ZorvButton? AnswerToEnter => NextButton;

    /// <summary>
    /// True while the dice of the last choice are in the air. What they have changed is shown once they lie still: the map asks again then.
    /// </summary>
    public bool IsThrowing(Action landed)
    {
        // Only an outcome with dice and a result is thrown. After the landing the caller asks
        // again: the outcome then equals the one remembered, the tray is at rest, and the answer
        // is false, so SetData may follow.
        if (Task.Outcome is { Dices.Count: > 0, Result: TBGDiceRollResult result } outcome && outcome != thrown)
        {
            thrown = outcome;
            ButtonSet1.SetActive(false);
            ButtonSet2.SetActive(false);
            // On the manager: a popup that is covered meanwhile would keep its buttons hidden.
            UIManager.Instance.StartRoutine(CoThrow(outcome, result, landed));
        }
        // The tray raises this flag in the first step of its own routine, so the answer relies on
        // the routine started above having come that far.
        return DiceTray.IsThrowing;
    }

    private IEnumerator CoThrow(TBGOutcome outcome, TBGDiceRollResult result, Action landed)
    {
        yield return DiceTray.CoThrow(outcome.Dices, BoardWords.TargetOf(outcome), result);
        // The routine belongs to the manager and can outlive this popup. If the popup is gone,
        // nobody is told of the landing.
        if (this != null)
            landed();
    }

    /// <summary>Null when the last choice has ended it.</summary>
    public void SetData(TBGEncounterDB? encounter)
    {
        // Taken and cleared together: a later refresh must not tell the same outcome again.
        // IsThrowing reads it too, and so has to be asked before this method.
        var outcome = Task.Outcome;
        Task.Outcome = null;
        var told = outcome == null ? "" : BoardWords.Tell(outcome);
        // Both a missing encounter and one that is no longer active count as the end. The field
        // encounterDB then keeps the last encounter.
        isOver = encounter is not { EncounterState: TBGEncounterState.Active };
        if (isOver)
        {
            if (told == "")
                UIManager.Instance.Close(this);
            else
                ShowEnd(told);
            return;
        }
        encounterDB = encounter;
        ShowHead(encounter!);
        // Only fights and random encounters use the tray. Dice that were just thrown stay as they
        // fell, since Rest would turn them to other faces and hide the verdict.
        if (encounter is not (TBGBattleEncounterDB or TBGRandomEncounterDB))
            DiceTray.Hide();
        else if (outcome is not { Dices.Count: > 0 })
            DiceTray.Rest();
        switch (encounter)
        {
            case TBGRandomEncounterDB random:
                SetRandomEncounterData(random);
                break;
            case TBGFacilityEncounterDB facility:
                SetFacilityEncounterData(facility);
                break;
            case TBGBattleEncounterDB battle:
                SetBattleEncounterData(battle);
                break;
            case TBGTreasureBoxEncounterDB box:
                SetTreasureBoxEncounterData(box);
                break;
        }
        // This has to follow the switch, whose cases write their own text into the same label. A
        // box keeps a question under the sentence, as its two buttons need one.
        if (told != "")
            LabelInfoTitle.Text = encounter is TBGTreasureBoxEncounterDB ? $"{told}\n{ScreenLooks.Localize("TBG_Ask_Next")}" : told;
    }

    private void ShowEnd(string told)
    {
        SetResultSet();
        LabelInfoTitle.Text = told;
        SetButtonSet(true);
        NextButton.SetButtonLabel(ScreenLooks.Localize("BUTTON_OK"));
    }

    private void ShowHead(TBGEncounterDB encounter)
    {
        if (encounter.EncounterInfo is not TBGEncounterInfo info)
            return;
        // An icon's place in the list is the number of its object type, so the order of the list
        // matters. Places may be empty.
        for (var i = 0; i < IconTitle.Length; i++)
            IconTitle[i]?.SetActive(i == (int)info.ObjectType);
        LabelTitle.Text = ScreenLooks.Localize(info.EncounterTitleLocalize);
        UIService.SerTextureByMediaService(EncounterBg, info.StoryImagePath, "");
        UIService.SetUITexture(EncounterImage, info.EnemyImagePath, "");
    }

    /// <summary>
    /// Shared by the stages that show rows: `fill` is called once for each row with its index, and
    /// decides its text and whether it is seen.
    /// </summary>
    private void SetStory(TBGEncounterInfo info, Action<UITBGSelectLabel, int> fill)
    {
        SetSelectSet();
        LabelInfoTitle.Text = ScreenLooks.Localize(info.BeforeStoryLocalize);
        for (var i = 0; i < SelectLabels.Count; i++)
            fill(SelectLabels[i], i);
        // Starts each question at the first row. If row 2 was chosen before, switching row 0 on
        // runs Choose, which sets the index to 0 and clears row 2. At least one row must be bound.
        SelectLabels[0].ToggleSelect.Value = true;
        SetButtonSet(true);
        NextButton.SetButtonLabel(ScreenLooks.Localize("BUTTON_OK"));
    }

    private void SetOptions(TBGEncounterInfo info)
    {
        DataManager.Need<MiniGameTableBoardData>().TryGetEncounterOptionInfoByOptionGroupId(info.OptionGroupId, out var options);
        // Row i takes the option with key i. With keys 0 and 1 and three rows, the third gets null
        // and hides itself.
        SetStory(info, (row, i) => row.SetOption(options.GetValueOrDefault(i)));
    }

    private void SetRandomEncounterData(TBGRandomEncounterDB random)
    {
        if (random.EncounterInfo is not TBGEncounterInfo info)
            return;
        if (random.Stage == TBGRandomEncounterDB.TBGRandomEncounterStage.BeforeStoryOption)
        {
            SetStory(info, (row, i) => row.SetStory(info, i));
            return;
        }
        SetOptions(info);
        // Must come after SetOptions, which labels the button "OK" on its way through SetStory.
        NextButton.SetButtonLabel(ScreenLooks.Localize("TBG_Dice"));
    }

    private void SetFacilityEncounterData(TBGFacilityEncounterDB facility)
    {
        if (facility.EncounterInfo is TBGEncounterInfo info)
            SetOptions(info);
    }

    private void SetBattleEncounterData(TBGBattleEncounterDB battle)
    {
        if (battle.EncounterInfo is not TBGEncounterInfo info)
            return;
        if (battle.Stage == TBGBattleEncounterDB.TBGBattleEncounterStage.BeforeStoryOption)
        {
            SetStory(info, (row, i) => row.SetStory(info, i));
            return;
        }
        SetBattleInfoSet();
        BattleInfoSet[0].GetComponent<UITBGBattleInfo>()!.SetBattleEncounterData(battle);
        var isBegun = battle.Stage == TBGBattleEncounterDB.TBGBattleEncounterStage.PostBattlePhase;
        var isRolling = battle.Stage == TBGBattleEncounterDB.TBGBattleEncounterStage.InBattlePhase;
        LabelInfoTitle.Text = ScreenLooks.Localize("TBG_Roll");
        // While rolling there is one button, for the dice. Before and after a round there are two,
        // to fight or to leave, and only their words differ.
        SetButtonSet(isRolling);
        NextButton.SetButtonLabel(ScreenLooks.Localize("TBG_Dice"));
        FightButton.SetButtonLabel(ScreenLooks.Localize(isBegun ? "TBG_Again" : "TBG_Fight"));
        RunButton.SetButtonLabel(ScreenLooks.Localize(isBegun ? "TBG_Retreat" : "TBG_Flee"));
        // "Fight" means the dice, not another question.
        if (isRolling && isFightAsked)
            Send(0);
        isFightAsked = false;
    }

    private void SetTreasureBoxEncounterData(TBGTreasureBoxEncounterDB box)
    {
        SetResultSet();
        if (box.Stage == TBGTreasureBoxEncounterDB.TBGTreasureEncounterStage.PreReceiveReward)
        {
            LabelInfoTitle.Text = box.EncounterInfo is TBGEncounterInfo info ? ScreenLooks.Localize(info.BeforeStoryLocalize) : "";
            ButtonSet1.SetActive(false);
            ButtonSet2.SetActive(false);
            // Refreshes can come again while the same box is still closed. Only the first one
            // sends the request.
            if (opened != box)
                OpenBox(box);
            return;
        }
        LabelInfoTitle.Text = ScreenLooks.Localize("TBG_Ask_Real");
        SetButtonSet(false);
        FightButton.SetButtonLabel(ScreenLooks.Localize("TBG_End_Thema"));
        RunButton.SetButtonLabel(ScreenLooks.Localize("TBG_Go_On"));
    }

    /// <summary>A box's reward is taken without a choice. A refused opening can be tried again.</summary>
    private void OpenBox(TBGTreasureBoxEncounterDB box)
    {
        opened = box;
        // The box is noted before the request leaves, so a refresh in between sends no second one.
        // If the same box still stands here at the answer, the button offers another try, which
        // calls this method directly and skips the check for an opened box.
        Task.RequestEncounterInput(selectIndex, _ =>
        {
            // Once it is open, another record stands for it, or it is all over.
            if (this == null || isOver || encounterDB != box)
                return;
            SetButtonSet(true);
            NextButton.SetButtonLabel(ScreenLooks.Localize("TBG_Retry"));
        });
    }

    private void SetSelectSet() => Lay(true, false);

    private void SetBattleInfoSet() => Lay(false, true);

    private void SetResultSet() => Lay(false, false);

    /// <summary>
    /// The rows and the targets are switched together, so a new layout never leaves parts of the
    /// last one on screen.
    /// </summary>
    private void Lay(bool choices, bool targets)
    {
        SelectSet.SetActive(choices);
        foreach (var part in BattleInfoSet)
            part.SetActive(targets);
    }

    private void SetButtonSet(bool isOneButton)
    {
        ButtonSet1.SetActive(isOneButton);
        ButtonSet2.SetActive(!isOneButton);
    }

    private static void Send(int choice) => Task.RequestEncounterInput(choice);

    public void OnNextButtonClick()
    {
        // Asked first, because encounterDB still holds the last encounter after the end, and OK
        // would otherwise send an answer to it.
        if (isOver)
            UIManager.Instance.Close(this);
        else if (encounterDB is TBGTreasureBoxEncounterDB box)
            OpenBox(box);
        else
            Send(selectIndex);
    }

    /// <summary>
    /// The two buttons serve both fights and boxes. On a box this one means "go on" and sends 0.
    /// </summary>
    public void OnRunButtonClick() => Send(encounterDB is TBGTreasureBoxEncounterDB ? 0 : (int)TBGPreBattleOption.RunAway);

    public void OnFightButtonClick()
    {
        isFightAsked = true;
        // On a box this button ends the whole map, which is a request of its own and not an answer
        // to the encounter.
        if (encounterDB is TBGTreasureBoxEncounterDB)
            Task.RequestClearThema();
        else
            Send((int)TBGPreBattleOption.Attack);
    }

    public override void Sample() => Sample(TBGObjectType.Random);

    /// <summary>One of that kind, where its player has to decide.</summary>
    public void Sample(TBGObjectType kind)
    {
        UITBGCampaign.FillSample();
        var board = TBGTask.SaveDB;
        // First throws if the sample board has no object of that kind. The fixed seed below gives
        // the same picture each time.
        board.TryInvokeEncounter(board.CurrentMap!.Objects.Values.First(item => item.ObjectInfo?.ObjectType == kind
            && item.IsFakeTreasure != true), out var encounter);
        // A stall asks at once; the others have something to tell, or to give, before.
        if (kind != TBGObjectType.Facility)
            encounter!.ProcessInput(new PseudoRandom(1), board, 0, out _);
        SetData(encounter);
    }
}
