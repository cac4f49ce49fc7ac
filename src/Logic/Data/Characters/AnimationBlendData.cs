namespace Zorv.Data;

/// <summary>How long a 3D character takes from one state to another.</summary>
public class Blend
{
    public AnimatorStateName From;
    public AnimatorStateName To;
    public float Time;
}

public class AnimationBlendData : DataBase
{
    private Dictionary<WeaponType, List<Blend>> blendInfos = [];

    protected override void LoadAllTablesFromAsset() => LoadTableFromAsset<AnimationBlendTable>();

    protected override void LoadDataFromTables() => blendInfos = LoadBlendData(DataManager.GetTable<AnimationBlendTable>());

    /// <summary>Every weapon type has a list, if only an empty one.</summary>
    public static Dictionary<WeaponType, List<Blend>> LoadBlendData(AnimationBlendTable table)
    {
        var blends = Enum.GetValues<WeaponType>().ToDictionary(type => type, _ => new List<Blend>());
        foreach (var row in table.Rows())
            blends[(WeaponType)row.Type] = [.. row.GetInfoListArray()
                .Select(info => new Blend { From = (AnimatorStateName)info.From, To = (AnimatorStateName)info.To, Time = info.Blend })];
        return blends;
    }

    public List<Blend> GetBlendList(WeaponType weaponType) => blendInfos[weaponType];
}
