using System.Collections;

namespace Zorv.Minigames;

public enum OperatorType
{
    AND,
    OR,
}

public enum SoP
{
    SingleEvent,
    PersistentEvent,
}

/// <summary>
/// What a stage does by itself while a song is played: its commands run when its conditions hold. They stand on the handler's object and
/// on those below it.
/// </summary>
public sealed class MinigameEventHandler : Behaviour
{
    private MinigameConditionElement[] conditions = [];
    private MinigameCommandElement[] commands = [];
    private bool singleEventHappened, isConditionQualified;

    public OperatorType Operator;

    /// <summary>Once a song, or whenever the conditions hold.</summary>
    public SoP SingleOrPersistent;

    protected override void OnStart()
    {
        MinigameRhythmLogicManager.BroadcastGameStart += GetConditionCommandList;
        MinigameRhythmLogicManager.BroadcastGameStateChange += GameStateConditionChecker;
        MinigameRhythmLogicManager.BroadcastNoteGenerated += GameStateConditionChecker;
        MinigameRhythmLogicManager.RequestUnsubscribeEvents += UnsubscribeEvent;
    }

    private void UnsubscribeEvent()
    {
        MinigameRhythmLogicManager.BroadcastGameStart -= GetConditionCommandList;
        MinigameRhythmLogicManager.BroadcastGameStateChange -= GameStateConditionChecker;
        MinigameRhythmLogicManager.BroadcastNoteGenerated -= GameStateConditionChecker;
        MinigameRhythmLogicManager.RequestUnsubscribeEvents -= UnsubscribeEvent;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        UnsubscribeEvent();
    }

    /// <summary>Each try begins anew; what the last one started ends.</summary>
    public void GetConditionCommandList()
    {
        singleEventHappened = false;
        isConditionQualified = false;
        StopAllRoutines();
        conditions = [.. SceneObject.GetComponentsInChildren<MinigameConditionElement>()];
        commands = [.. SceneObject.GetComponentsInChildren<MinigameCommandElement>()];
        foreach (var command in commands)
            command.StopAllRoutines();
        GameStateConditionChecker();
    }

    public void GameStateConditionChecker()
    {
        if (SingleOrPersistent == SoP.SingleEvent && singleEventHappened)
            return;
        // With "or" one that has held once counts until the song's end.
        if (Operator == OperatorType.OR)
            isConditionQualified |= Array.Exists(conditions, static condition => condition.CheckCondition());
        else
            isConditionQualified = Array.TrueForAll(conditions, static condition => condition.CheckCondition());
        if (!isConditionQualified)
            return;
        var sincePrepared = DateTime.Now - MinigameRhythmLogicManager.Instance.PrepareCompletedTimeStamp;
        Log.Message($"Condition Qualified Checked at: {sincePrepared.TotalSeconds}");
        Log.Warning(SceneObject.Name);
        singleEventHappened = true;
        StartRoutine(ExecuteCommand());
    }

    public IEnumerator ExecuteCommand()
    {
        foreach (var command in commands)
        {
            command.ExecuteCommand();
            if (command is MinigameCommandWaitSeconds wait)
                yield return new WaitRealSeconds(wait.WaitTimeInSeconds);
        }
    }
}
