using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;

namespace Zorv.Engine;

/// Copies a tree of scene objects. Authored are public fields and what bears `Authored` or an attribute derived from it.
internal static class Copier
{
    private static readonly ConcurrentDictionary<Type, FieldInfo[]> Authored = [];

    public static SceneObject Copy(SceneObject source, Transform? parent)
    {
        var copies = new Dictionary<EngineObject, EngineObject>(ReferenceEqualityComparer.Instance);
        var scene = parent is null ? Scenes.Active : parent.SceneObject.Scene;
        // Built where nothing runs, so that every hook finds the whole tree in place.
        var copy = Clone(source, null, copies);
        foreach (var (from, to) in copies)
            if (from is Component and not Zorv.Engine.Transform)
                CopyFields((Component)from, (Component)to, copies);
        copy.Name = source.Name + "(Clone)";
        copy.Scene.RemoveRoot(copy);
        copy.Transform.MoveToScene(scene);
        if (parent is null)
        {
            scene.AddRoot(copy);
            copy.RefreshActive();
        }
        else
        {
            scene.AddRoot(copy);
            copy.Transform.SetParent(parent, keepWorld: false);
        }
        return copy;
    }

    private static SceneObject Clone(SceneObject source, SceneObject? parent, Dictionary<EngineObject, EngineObject> copies)
    {
        var copy = new SceneObject(source.Name, Scenes.Templates) { Tag = source.Tag, Layer = source.Layer };
        copies[source] = copy;
        copies[source.Transform] = copy.Transform;
        copy.Transform.CopyFrom(source.Transform);
        copy.SetActive(source.ActiveSelf);
        if (parent is not null)
            copy.Transform.SetParent(parent.Transform, keepWorld: false);
        foreach (var component in source.Components)
            if (component is not Zorv.Engine.Transform)
            {
                var made = (Component)Activator.CreateInstance(component.GetType())!;
                copy.Attach(made);
                copies[component] = made;
            }
        for (var i = 0; i < source.Transform.ChildCount; i++)
            Clone(source.Transform.GetChild(i).SceneObject, copy, copies);
        return copy;
    }

    private static void CopyFields(Component from, Component to, Dictionary<EngineObject, EngineObject> copies)
    {
        foreach (var field in Authored.GetOrAdd(from.GetType(), Find))
            field.SetValue(to, Redirect(field.GetValue(from), copies));
        if (from is Behaviour { Enabled: false })
            ((Behaviour)to).Enabled = false;
    }

    private static object? Redirect(object? value, Dictionary<EngineObject, EngineObject> copies)
    {
        switch (value)
        {
            case EngineObject obj:
                return copies.GetValueOrDefault(obj, obj);
            case Array { Rank: 1 } array:
            {
                var copy = (Array)array.Clone();
                if (!array.GetType().GetElementType()!.IsValueType)
                    for (var i = 0; i < copy.Length; i++)
                        copy.SetValue(Redirect(copy.GetValue(i), copies), i);
                return copy;
            }
            case IList list when value.GetType() is { IsGenericType: true } type && type.GetGenericTypeDefinition() == typeof(List<>):
            {
                var copy = (IList)Activator.CreateInstance(type)!;
                foreach (var item in list)
                    copy.Add(Redirect(item, copies));
                return copy;
            }
            default:
                return value;
        }
    }

    private static FieldInfo[] Find(Type type)
    {
        var fields = new List<FieldInfo>();
        for (var at = type; at != null && at != typeof(Component) && at != typeof(Behaviour); at = at.BaseType)
            foreach (var field in at.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                if (!field.IsInitOnly && !typeof(Delegate).IsAssignableFrom(field.FieldType) && IsAuthored(field, at))
                    fields.Add(field);
        return [.. fields];
    }

    private static bool IsAuthored(FieldInfo field, Type owner)
    {
        if (field.IsPublic || field.IsDefined(typeof(AuthoredAttribute)))
            return true;
        // An automatic property keeps its value in a field named after it.
        return field.Name[0] == '<'
            && owner.GetProperty(field.Name[1..field.Name.IndexOf('>')], BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)?.IsDefined(typeof(AuthoredAttribute)) == true;
    }
}
