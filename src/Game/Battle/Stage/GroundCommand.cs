using System.Collections;
using Newtonsoft.Json;

namespace Zorv.Battles;

/// One step of the stage's script: it acts at once, or starts a routine that goes on over later frames.
[WireNamespace("Zorv.Logic.Battles")]
public abstract class GroundCommand
{
    /// Selects the characters, obstacles or spawn points that carry the same id.
    public string? CommandID;

    /// The event waits while this and `Progress` are set.
    [JsonIgnore]
    public bool WaitExecuteEnd { get; protected set; }

    [JsonIgnore]
    public bool Progress { get; set; }

    [JsonIgnore]
    public GroundEvent Event { get; private set; } = null!;

    /// How the presentation shows the command. The simulation never depends on what it does.
    [JsonIgnore]
    public Action<Battle>? VisualizeDelegate { get; set; }

    /// Only the presentation ends it, so without one the script would stand still.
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

    /// The event goes on when somebody clears `Progress`.
    protected void ShowAndWait(Battle battle) => Show(battle, true);

    protected void ShowWithoutWaiting(Battle battle) => Show(battle, false);

    private void Show(Battle battle, bool wait)
    {
        WaitExecuteEnd = wait;
        Progress = true;
        Visualize(battle);
    }

    protected bool CarriesId(Entity entity) => entity.CommandIdList?.Contains(CommandID!) == true;

    /// The living that carry the command's id, in the battle's order. A list of its own: what the command does to them may change the battle's.
    protected List<Character> SelectCharacters() => Event.Battle.AllAliveCharacters.FindAll(CarriesId);

    protected static void Run(IEnumerator routine) => CoroutineManager.Instance.StartCoroutine(routine);
}
