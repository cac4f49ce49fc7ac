using System.Collections;

namespace Zorv.Ui;

/// A step of a tutorial. It waits for the one thing that it asks of the player and then shows the next one.
public abstract class TutorialStep : Behaviour
{
    private TouchArea? area;

    /// What of the step can be touched; none for one that only points.
    protected TouchArea? boxCollider => area != null ? area : area = GetComponent<TouchArea>();

    protected static TutorialTask? Task => TaskManager.IsAlive ? TaskManager.Instance.GetTask<TutorialTask>() : null;

    public void SetButtonBoxColliderEnabled(bool enabled)
    {
        if (boxCollider != null)
            boxCollider.Enabled = enabled;
    }

    /// A second tap must not skip a step.
    protected void Next()
    {
        SetButtonBoxColliderEnabled(false);
        Task?.Next(false);
    }

    /// Over a point of the world, as the running camera sees it.
    protected void StandOver(Component target) => Transform.Position = UIService.WorldToUIPoint(target.Transform.Position, UIManager.Instance.CurrentCamera);
}

/// Lies over a real button and presses it for the player.
public sealed class UITutorialButton : TutorialStep, ITouchHandler
{
    /// Holds the button, or several.
    public SceneObject? obj;

    /// The node below `obj` that holds it, where the name is only known there.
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

/// Lies over a skill card; the card is pressed through it.
public sealed class UITutorialBattleSkillCard : TutorialStep, ITouchHandler
{
    public UISkillCard? uiSkillCard;

    protected override void OnEnable() => SetButtonBoxColliderEnabled(true);

    public void OnPress(bool isDown)
    {
        if (!isDown)
            Next();
        if (uiSkillCard != null)
            uiSkillCard.OnPress(isDown);
    }
}

/// Lies over a switch and turns it on.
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

/// Marks a tile of the map. The map's screen tells when it was tapped.
public sealed class UITutorialHexa : TutorialStep
{
    /// Holds the tiles; every tile there is while it is empty.
    public SceneObject? obj;
    public int hexaIndex;

    protected override void OnEnable()
    {
        if (Task is not { } task)
            return;
        (task.TutorialHexaCollider, task.TutorialHexaClick, task.TutorialHexaOnClick) = (boxCollider, true, HexaOnClick);
        var tiles = obj == null ? Scenes.FindAll<HexaTileVisual>() : obj.GetComponentsInChildren<HexaTileVisual>();
        if (tiles.ElementAtOrDefault(hexaIndex) is { } tile)
            StandOver(tile);
        SetButtonBoxColliderEnabled(true);
    }

    /// Also when the player leaves in the middle: the map would stay open to touches.
    protected override void OnDisable()
    {
        if (Task is { } task)
            (task.TutorialHexaCollider, task.TutorialHexaClick, task.TutorialHexaOnClick) = (null, false, null);
    }

    public void HexaOnClick() => Next();
}

/// Stands over the fighter whom the battle's tutorial speaks of.
public sealed class UITutorialBattleCharacterPos : TutorialStep
{
    public bool playerTaget = true;

    protected override void OnEnable()
    {
        if (Task is not { } task || TaskManager.Instance.GetTask<ZorvBattleTask>() is not { Battle: { } battle, Handler: { } handler })
            return;
        var side = playerTaget ? battle.PlayerGroup : battle.EnemyGroup;
        var visual = handler.ActorComponent.Actors.FirstOrDefault(actor =>
            actor.Character is { } character && character.CharacterId == task.BattleFocusCharacterID && side.AliveCharacters.Contains(character));
        if (visual != null)
            StandOver(visual);
    }
}

/// Only takes its time.
public sealed class UITutorialDeley : TutorialStep
{
    public SceneObject? bgObj;

    /// Seconds.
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
