using System.Collections;

namespace Zorv.Ui;

/// <summary>A step of a tutorial. It waits for the one thing that it asks of the player and then shows the next one.</summary>
public abstract class TutorialStep : Behaviour
{
    private TouchArea? area;

    /// <summary>What of the step can be touched; none for one that only points.</summary>
    protected TouchArea? boxCollider => area != null ? area : area = GetComponent<TouchArea>();

    protected static TutorialTask? Task => TaskManager.IsAlive ? TaskManager.Instance.GetTask<TutorialTask>() : null;

    public void SetButtonBoxColliderEnabled(bool enabled)
    {
        if (boxCollider != null)
            boxCollider.Enabled = enabled;
    }

    /// <summary>A second tap must not skip a step.</summary>
    protected void Next()
    {
        SetButtonBoxColliderEnabled(false);
        Task?.Next(false);
    }

    /// <summary>Over a point of the world, as the running camera sees it.</summary>
    protected void StandOver(Component target) =>
        Transform.Position = UIService.WorldToUIPoint(target.Transform.Position, UIManager.Instance.CurrentCamera);
}

/// <summary>Lies over a real button and presses it for the player.</summary>
public sealed class UITutorialButton : TutorialStep, ITouchHandler
{
    /// <summary>Holds the button, or several.</summary>
    public SceneObject? obj;

    /// <summary>The node below `obj` that holds it, where the name is only known there.</summary>
    public string findObjName = "";
    public int buttonIndex;

    private SceneObject? find;

    protected override void OnEnable()
    {
        // Looked for anew each time: screens build their rows when they open.
        find = obj == null || findObjName == "" ? obj : Utility.FindDeepChild(obj.Transform, findObjName)?.SceneObject;
        SetButtonBoxColliderEnabled(true);
        if (boxCollider == null)
            OnClick();
    }

    public void OnClick()
    {
        var button = find == null ? null : find.GetComponentsInChildren<ZorvButton>().ElementAtOrDefault(buttonIndex);
        if (button == null)
        {
            // Nothing else would lead on.
            if (obj != null)
                Log.Warning($"The step '{Name}' finds no button {buttonIndex} below '{obj.Name}'.");
            Next();
            return;
        }
        // The screen doesn't offer it yet.
        if (!button.isColliderEnabled)
            return;
        Next();
        if (button.onClick is [var first, ..])
            first.Execute();
        else
            foreach (var handler in button.SceneObject.Components.OfType<ITouchHandler>())
                handler.OnClick();
    }
}

/// <summary>Lies over a skill card; the card is pressed through it, or dragged out. The step after it ends with the aim.</summary>
public sealed class UITutorialBattleSkillCard : TutorialStep, ITouchHandler
{
    /// <summary>Without one, that of the fighter that the battle's tutorial speaks of, or another that is meant for enemies.</summary>
    public UISkillCard? uiSkillCard;

    private UISkillCard? card;

    private static bool IsAiming => TaskManager.Instance.GetTask<ZorvBattleTask>()?.Handler is BattleSceneHandler { IsBulletTime: true };

    protected override void OnEnable()
    {
        SetButtonBoxColliderEnabled(true);
        card = uiSkillCard != null ? uiSkillCard : FindCard();
        if (card == null)
            // The player has just used what she had: she knows how, and while the battle stands still nothing comes back.
            End();
        else if (uiSkillCard == null)
            Transform.Position = card.Transform.Position;
    }

    /// <summary>
    /// The ring round the card nods at whatever else is touched. Another card may be played as well: its aim ends the next step, so this
    /// one has to be over by then.
    /// </summary>
    protected override void Update()
    {
        if (card != null && IsAiming)
            End();
        if (card == null || !InputWrapper.GetTouchDown() || GetComponentInChildren<TweenScale>() is not TweenScale nod)
            return;
        nod.ResetToBeginning();
        nod.PlayForward();
    }

    private static UISkillCard? FindCard()
    {
        var cards = UIManager.Instance.Get<UIBattle>()?.SkillCards.Where(static card => card.CanUse).ToArray() ?? [];
        return cards.FirstOrDefault(static card => card.SkillCard!.CharacterId == Task?.BattleFocusCharacterID)
            ?? cards.FirstOrDefault(static card => card.SkillCard!.CandidateRule.TargetSide.HasFlag(TargetSideId.Enemy));
    }

    public void OnPress(bool isDown)
    {
        if (card is not UISkillCard pressed)
            return;
        pressed.OnPress(isDown);
        if (!isDown)
            End();
    }

    /// <summary>The finger that leaves the card goes on aiming. It is still to be lifted.</summary>
    public void OnDragOut(SceneObject left)
    {
        if (left != SceneObject || card is not UISkillCard dragged)
            return;
        dragged.OnDragOut(dragged.SceneObject);
        End();
    }

    private void End()
    {
        card = null;
        Next();
        if (!IsAiming)
            Task?.EndAim();
    }
}

/// <summary>Lies over a switch and turns it on.</summary>
public sealed class UITutorialToggle : TutorialStep, ITouchHandler
{
    public ZorvToggle? zorvToggle;

    protected override void OnEnable() => SetButtonBoxColliderEnabled(true);

    public void OnClick()
    {
        if (zorvToggle != null)
            zorvToggle.Value = true;
        Next();
    }
}

/// <summary>Marks a tile of the map. The map's screen tells when it was tapped.</summary>
public sealed class UITutorialHexa : TutorialStep
{
    /// <summary>Holds the tiles; every tile there is while it is empty.</summary>
    public SceneObject? obj;

    /// <summary>A negative one means the first tile on which a team can be placed: each map has that elsewhere.</summary>
    public int hexaIndex;

    private HexaTileVisual? tile;

    protected override void OnEnable()
    {
        if (Task is not TutorialTask task)
            return;
        var tiles = obj == null ? Scenes.FindAll<HexaTileVisual>() : obj.GetComponentsInChildren<HexaTileVisual>();
        tile = hexaIndex < 0 ? tiles.Find(static tile => tile.Data.StartTile) : tiles.ElementAtOrDefault(hexaIndex);
        if (tile == null)
        {
            // Nothing else would lead on.
            Log.Warning($"The step '{Name}' finds no tile {hexaIndex}.");
            Next();
            return;
        }
        task.TutorialHexaCollider = boxCollider;
        task.TutorialHexaClick = true;
        task.TutorialHexaOnClick = HexaOnClick;
        StandOver(tile);
        SetButtonBoxColliderEnabled(true);
    }

    /// <summary>The player may move the map below it.</summary>
    protected override void Update()
    {
        if (tile != null)
            StandOver(tile);
    }

    /// <summary>Also when the player leaves in the middle: the map would stay open to touches.</summary>
    protected override void OnDisable()
    {
        if (Task is TutorialTask task)
        {
            task.TutorialHexaCollider = null;
            task.TutorialHexaClick = false;
            task.TutorialHexaOnClick = null;
        }
    }

    public void HexaOnClick() => Next();
}

/// <summary>Stands over the fighter that the battle's tutorial speaks of.</summary>
public sealed class UITutorialBattleCharacterPos : TutorialStep
{
    public bool playerTaget = true;

    protected override void OnEnable()
    {
        if (Task is not TutorialTask task
            || TaskManager.Instance.GetTask<ZorvBattleTask>() is not { Battle: Battle battle, Handler: BattleSceneHandler handler })
            return;
        // The player may have taken another card than the one she was shown.
        var isForFriends = playerTaget || handler.IsHelping;
        var side = isForFriends ? battle.PlayerGroup : battle.EnemyGroup;
        var standing = handler.ActorComponent.Actors.Where(actor => actor.Character is Character character
            && side.AliveCharacters.Contains(character)).ToArray();
        // When it speaks of somebody on the own side, any enemy will do to aim at.
        var visual = standing.FirstOrDefault(actor => actor.Character!.CharacterId == task.BattleFocusCharacterID)
            ?? (playerTaget ? null : standing.FirstOrDefault());
        if (visual != null)
            StandOver(visual);
    }
}

/// <summary>Only takes its time.</summary>
public sealed class UITutorialDeley : TutorialStep
{
    public SceneObject? bgObj;

    /// <summary>Seconds.</summary>
    public float deleyTime;

    protected override void OnEnable() => StartRoutine(CoWait(Task is { TutorialRePlay: true }));

    private IEnumerator CoWait(bool isReplay)
    {
        UIManager.CanInputLayer[InputLayer.Temp1] = false;
        try
        {
            if (!isReplay)
                Show(false);
            var left = isReplay ? 0 : deleyTime;
            do
            {
                yield return null;
                // A battle stands still during its tutorial, but this must end.
                left -= TimeScaleService.IsPaused ? Time.UnscaledDelta : Time.Delta;
            }
            while (left > 0);
            Show(true);
        }
        finally
        {
            UIManager.CanInputLayer[InputLayer.Temp1] = true;
        }
        // The next step may block the input as well.
        Next();
    }

    private void Show(bool on)
    {
        if (bgObj != null)
            bgObj.SetActive(on);
    }
}
