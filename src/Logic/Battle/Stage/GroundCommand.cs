using System.Collections;
using Newtonsoft.Json;

namespace Zorv.Battles;

/// <summary>One step of the stage's script: it acts at once, or starts a routine that goes on over later frames.</summary>
[WireNamespace("Zorv.Logic.Battles")]
public abstract class GroundCommand
{
    /// <summary>Selects the characters, obstacles or spawn points that carry the same id.</summary>
    public string? CommandID;

    /// <summary>The event waits while this and `Progress` are set.</summary>
    [JsonIgnore]
    public bool WaitExecuteEnd { get; protected set; }

    [JsonIgnore]
    public bool Progress { get; set; }

    [JsonIgnore]
    public GroundEvent Event { get; private set; } = null!;

    /// <summary>How the presentation shows the command. The simulation never depends on what it does.</summary>
    [JsonIgnore]
    public Action<Battle>? VisualizeDelegate { get; set; }

    /// <summary>Only the presentation ends it, so without one the script would stand still.</summary>
    [JsonIgnore]
    public virtual bool WaitsForPresentation => false;

    public virtual void Execute(Battle battle)
    {
        WaitExecuteEnd = false;
        Progress = false;
        Visualize(battle);
    }

    public virtual void Initialize(GroundEvent e) => Event = e;

    protected void Visualize(Battle battle) => VisualizeDelegate?.Invoke(battle);

    /// <summary>The event goes on when somebody clears `Progress`.</summary>
    protected void ShowAndWait(Battle battle) => Show(battle, true);

    protected void ShowWithoutWaiting(Battle battle) => Show(battle, false);

    private void Show(Battle battle, bool wait)
    {
        WaitExecuteEnd = wait;
        Progress = true;
        Visualize(battle);
    }

    protected bool CarriesId(Entity entity) => entity.CommandIdList?.Contains(CommandID!) == true;

    /// <summary>
    /// The living that carry the command's id, in the battle's order. A list of its own: what the command does to them may change the
    /// battle's.
    /// </summary>
    protected List<Character> SelectCharacters() => Event.Battle.AllAliveCharacters.FindAll(CarriesId);

    protected static void Run(IEnumerator routine) => CoroutineManager.Instance.StartCoroutine(routine);
}
