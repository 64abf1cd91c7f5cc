// Lists, dictionaries, and what `foreach` goes through.
namespace System.Collections {
    public interface IEnumerable {
        IEnumerator GetEnumerator();
    }
    public interface IEnumerator {
        object Current { get; }
        bool MoveNext();
        void Reset();
    }
    public interface ICollection : IEnumerable {
        int Count { get; }
        void CopyTo(Array array, int index);
    }
    public interface IList : ICollection {
        object this[int index] { get; set; }
        int Add(object value);
        void Clear();
        bool Contains(object value);
        int IndexOf(object value);
        void Insert(int index, object value);
        void Remove(object value);
        void RemoveAt(int index);
    }
    public interface IDictionary : ICollection {
        object this[object key] { get; set; }
        ICollection Keys { get; }
        ICollection Values { get; }
        void Add(object key, object value);
        void Clear();
        bool Contains(object key);
        void Remove(object key);
    }
    public class ArrayList : IList {
        public ArrayList();
        public ArrayList(ICollection c);
        public virtual object this[int index] { get; set; }
        public virtual int Count { get; }
        public virtual int Add(object value);
        public virtual void AddRange(ICollection c);
        public virtual void Clear();
        public virtual bool Contains(object item);
        public virtual void CopyTo(Array array);
        public virtual IEnumerator GetEnumerator();
        public virtual int IndexOf(object value);
        public virtual void Insert(int index, object value);
        public virtual void Remove(object obj);
        public virtual void RemoveAt(int index);
        public virtual void Reverse();
        public virtual void Sort();
        public virtual object[] ToArray();
    }
    public abstract class CollectionBase : IList {
        public int Count { get; }
        protected ArrayList InnerList { get; }
        protected IList List { get; }
        public void Clear();
        public IEnumerator GetEnumerator();
        public void RemoveAt(int index);
    }
    public class Hashtable : IDictionary {
        public Hashtable();
        public virtual object this[object key] { get; set; }
        public virtual int Count { get; }
        public virtual ICollection Keys { get; }
        public virtual ICollection Values { get; }
        public virtual void Add(object key, object value);
        public virtual void Clear();
        public virtual bool ContainsKey(object key);
        public virtual void Remove(object key);
    }
}

namespace System.Collections.Generic {
    public interface IEnumerable<out T> : IEnumerable {
        IEnumerator<T> GetEnumerator();
    }
    public interface IEnumerator<out T> : IDisposable, IEnumerator {
        T Current { get; }
    }
    public interface IAsyncEnumerable<out T> {
        IAsyncEnumerator<T> GetAsyncEnumerator(System.Threading.CancellationToken cancellationToken = default);
    }
    public interface IAsyncEnumerator<out T> : IAsyncDisposable {
        T Current { get; }
        System.Threading.Tasks.ValueTask<bool> MoveNextAsync();
    }
    public interface ICollection<T> : IEnumerable<T> {
        int Count { get; }
        bool IsReadOnly { get; }
        void Add(T item);
        void Clear();
        bool Contains(T item);
        void CopyTo(T[] array, int arrayIndex);
        bool Remove(T item);
    }
    public interface IReadOnlyCollection<out T> : IEnumerable<T> {
        int Count { get; }
    }
    public interface IList<T> : ICollection<T> {
        T this[int index] { get; set; }
        int IndexOf(T item);
        void Insert(int index, T item);
        void RemoveAt(int index);
    }
    public interface IReadOnlyList<out T> : IReadOnlyCollection<T> {
        T this[int index] { get; }
    }
    public interface IDictionary<TKey, TValue> : ICollection<KeyValuePair<TKey, TValue>> {
        TValue this[TKey key] { get; set; }
        ICollection<TKey> Keys { get; }
        ICollection<TValue> Values { get; }
        void Add(TKey key, TValue value);
        bool ContainsKey(TKey key);
        bool Remove(TKey key);
        bool TryGetValue(TKey key, out TValue value);
    }
    public interface IReadOnlyDictionary<TKey, TValue> : IReadOnlyCollection<KeyValuePair<TKey, TValue>> {
        TValue this[TKey key] { get; }
        IEnumerable<TKey> Keys { get; }
        IEnumerable<TValue> Values { get; }
        bool ContainsKey(TKey key);
        bool TryGetValue(TKey key, out TValue value);
    }
    public interface ISet<T> : ICollection<T> {
        bool Add(T item);
        void ExceptWith(IEnumerable<T> other);
        void IntersectWith(IEnumerable<T> other);
        bool IsSubsetOf(IEnumerable<T> other);
        bool IsSupersetOf(IEnumerable<T> other);
        bool Overlaps(IEnumerable<T> other);
        bool SetEquals(IEnumerable<T> other);
        void UnionWith(IEnumerable<T> other);
    }
    public interface IComparer<in T> {
        int Compare(T x, T y);
    }
    public interface IEqualityComparer<in T> {
        bool Equals(T x, T y);
        int GetHashCode(T obj);
    }
    public abstract class Comparer<T> : IComparer<T> {
        public static Comparer<T> Default { get; }
        public abstract int Compare(T x, T y);
        public static Comparer<T> Create(Comparison<T> comparison);
    }
    public abstract class EqualityComparer<T> : IEqualityComparer<T> {
        public static EqualityComparer<T> Default { get; }
        public abstract bool Equals(T x, T y);
        public abstract int GetHashCode(T obj);
    }
    public class KeyNotFoundException : SystemException {
        public KeyNotFoundException();
        public KeyNotFoundException(string message);
    }

    public static class KeyValuePair {
        public static KeyValuePair<TKey, TValue> Create<TKey, TValue>(TKey key, TValue value);
    }

    public struct KeyValuePair<TKey, TValue> {
        public KeyValuePair(TKey key, TValue value);
        public TKey Key { get; }
        public TValue Value { get; }
        public void Deconstruct(out TKey key, out TValue value);
    }

    public class List<T> : IList<T>, IList, IReadOnlyList<T> {
        public List();
        public List(int capacity);
        public List(IEnumerable<T> collection);
        public T this[int index] { get; set; }
        public int Capacity { get; set; }
        public int Count { get; }
        public void Add(T item);
        public void AddRange(IEnumerable<T> collection);
        public System.Collections.ObjectModel.ReadOnlyCollection<T> AsReadOnly();
        public int BinarySearch(T item);
        public int BinarySearch(T item, IComparer<T> comparer);
        public void Clear();
        public bool Contains(T item);
        public List<TOutput> ConvertAll<TOutput>(Converter<T, TOutput> converter);
        public void CopyTo(T[] array);
        public void CopyTo(T[] array, int arrayIndex);
        public bool Exists(Predicate<T> match);
        public T Find(Predicate<T> match);
        public List<T> FindAll(Predicate<T> match);
        public int FindIndex(Predicate<T> match);
        public T FindLast(Predicate<T> match);
        public int FindLastIndex(Predicate<T> match);
        public void ForEach(Action<T> action);
        public Enumerator GetEnumerator();
        public List<T> GetRange(int index, int count);
        public int IndexOf(T item);
        public int IndexOf(T item, int index);
        public void Insert(int index, T item);
        public void InsertRange(int index, IEnumerable<T> collection);
        public int LastIndexOf(T item);
        public bool Remove(T item);
        public int RemoveAll(Predicate<T> match);
        public void RemoveAt(int index);
        public void RemoveRange(int index, int count);
        public void Reverse();
        public void Sort();
        public void Sort(Comparison<T> comparison);
        public void Sort(IComparer<T> comparer);
        public T[] ToArray();
        public void TrimExcess();
        public bool TrueForAll(Predicate<T> match);

        public struct Enumerator : IEnumerator<T> {
            public T Current { get; }
            public void Dispose();
            public bool MoveNext();
        }
    }

    public class Dictionary<TKey, TValue> : IDictionary<TKey, TValue>, IDictionary, IReadOnlyDictionary<TKey, TValue> {
        public Dictionary();
        public Dictionary(int capacity);
        public Dictionary(IDictionary<TKey, TValue> dictionary);
        public Dictionary(IEqualityComparer<TKey> comparer);
        public TValue this[TKey key] { get; set; }
        public IEqualityComparer<TKey> Comparer { get; }
        public int Count { get; }
        public KeyCollection Keys { get; }
        public ValueCollection Values { get; }
        public void Add(TKey key, TValue value);
        public void Clear();
        public bool ContainsKey(TKey key);
        public bool ContainsValue(TValue value);
        public Enumerator GetEnumerator();
        public bool Remove(TKey key);
        public bool Remove(TKey key, out TValue value);
        public bool TryAdd(TKey key, TValue value);
        public bool TryGetValue(TKey key, out TValue value);

        public struct Enumerator : IEnumerator<KeyValuePair<TKey, TValue>> {
            public KeyValuePair<TKey, TValue> Current { get; }
            public void Dispose();
            public bool MoveNext();
        }
        public sealed class KeyCollection : ICollection<TKey>, IReadOnlyCollection<TKey> {
            public int Count { get; }
            public void CopyTo(TKey[] array, int index);
            public IEnumerator<TKey> GetEnumerator();
        }
        public sealed class ValueCollection : ICollection<TValue>, IReadOnlyCollection<TValue> {
            public int Count { get; }
            public void CopyTo(TValue[] array, int index);
            public IEnumerator<TValue> GetEnumerator();
        }
    }
    public class SortedDictionary<TKey, TValue> : IDictionary<TKey, TValue>, IReadOnlyDictionary<TKey, TValue> {
        public SortedDictionary();
        public SortedDictionary(IComparer<TKey> comparer);
        public TValue this[TKey key] { get; set; }
        public int Count { get; }
        public ICollection<TKey> Keys { get; }
        public ICollection<TValue> Values { get; }
        public void Add(TKey key, TValue value);
        public void Clear();
        public bool ContainsKey(TKey key);
        public IEnumerator<KeyValuePair<TKey, TValue>> GetEnumerator();
        public bool Remove(TKey key);
        public bool TryGetValue(TKey key, out TValue value);
    }

    public class HashSet<T> : ISet<T>, IReadOnlyCollection<T> {
        public HashSet();
        public HashSet(IEnumerable<T> collection);
        public HashSet(IEqualityComparer<T> comparer);
        public int Count { get; }
        public bool Add(T item);
        public void Clear();
        public bool Contains(T item);
        public void ExceptWith(IEnumerable<T> other);
        public IEnumerator<T> GetEnumerator();
        public void IntersectWith(IEnumerable<T> other);
        public bool Remove(T item);
        public int RemoveWhere(Predicate<T> match);
        public bool SetEquals(IEnumerable<T> other);
        public void UnionWith(IEnumerable<T> other);
    }
    public class SortedSet<T> : ISet<T>, IReadOnlyCollection<T> {
        public SortedSet();
        public SortedSet(IEnumerable<T> collection);
        public int Count { get; }
        public T Max { get; }
        public T Min { get; }
        public bool Add(T item);
        public void Clear();
        public bool Contains(T item);
        public IEnumerator<T> GetEnumerator();
        public bool Remove(T item);
    }
    public class Queue<T> : IEnumerable<T>, ICollection, IReadOnlyCollection<T> {
        public Queue();
        public Queue(IEnumerable<T> collection);
        public int Count { get; }
        public void Clear();
        public bool Contains(T item);
        public T Dequeue();
        public void Enqueue(T item);
        public IEnumerator<T> GetEnumerator();
        public T Peek();
        public T[] ToArray();
        public bool TryDequeue(out T result);
    }
    public class Stack<T> : IEnumerable<T>, ICollection, IReadOnlyCollection<T> {
        public Stack();
        public Stack(IEnumerable<T> collection);
        public int Count { get; }
        public void Clear();
        public bool Contains(T item);
        public IEnumerator<T> GetEnumerator();
        public T Peek();
        public T Pop();
        public void Push(T item);
        public T[] ToArray();
        public bool TryPop(out T result);
    }
    public class LinkedList<T> : ICollection<T>, IReadOnlyCollection<T> {
        public LinkedList();
        public int Count { get; }
        public LinkedListNode<T> First { get; }
        public LinkedListNode<T> Last { get; }
        public LinkedListNode<T> AddAfter(LinkedListNode<T> node, T value);
        public LinkedListNode<T> AddBefore(LinkedListNode<T> node, T value);
        public LinkedListNode<T> AddFirst(T value);
        public LinkedListNode<T> AddLast(T value);
        public void Clear();
        public IEnumerator<T> GetEnumerator();
        public bool Remove(T value);
        public void RemoveFirst();
        public void RemoveLast();
    }
    public sealed class LinkedListNode<T> {
        public LinkedListNode(T value);
        public LinkedListNode<T> Next { get; }
        public LinkedListNode<T> Previous { get; }
        public T Value { get; set; }
    }
}

namespace System.Collections.ObjectModel {
    using System.Collections.Generic;
    using System.Collections.Specialized;
    using System.ComponentModel;

    public class Collection<T> : IList<T>, IReadOnlyList<T> {
        public Collection();
        public Collection(IList<T> list);
        public T this[int index] { get; set; }
        public int Count { get; }
        protected IList<T> Items { get; }
        public void Add(T item);
        public void Clear();
        protected virtual void ClearItems();
        public bool Contains(T item);
        public IEnumerator<T> GetEnumerator();
        public int IndexOf(T item);
        public void Insert(int index, T item);
        protected virtual void InsertItem(int index, T item);
        public bool Remove(T item);
        public void RemoveAt(int index);
        protected virtual void RemoveItem(int index);
        protected virtual void SetItem(int index, T item);
    }
    public class ReadOnlyCollection<T> : IList<T>, IReadOnlyList<T> {
        public ReadOnlyCollection(IList<T> list);
        public T this[int index] { get; }
        public int Count { get; }
        public bool Contains(T value);
        public IEnumerator<T> GetEnumerator();
        public int IndexOf(T value);
    }
    public class ObservableCollection<T> : Collection<T>, INotifyCollectionChanged, INotifyPropertyChanged {
        public ObservableCollection();
        public ObservableCollection(IEnumerable<T> collection);
        public virtual event NotifyCollectionChangedEventHandler CollectionChanged;
        protected virtual event PropertyChangedEventHandler PropertyChanged;
        public void Move(int oldIndex, int newIndex);
    }
}

namespace System.Collections.Specialized {
    public interface INotifyCollectionChanged {
        event NotifyCollectionChangedEventHandler CollectionChanged;
    }
    public delegate void NotifyCollectionChangedEventHandler(object sender, NotifyCollectionChangedEventArgs e);
    public enum NotifyCollectionChangedAction { Add, Remove, Replace, Move, Reset }
    public class NotifyCollectionChangedEventArgs : EventArgs {
        public NotifyCollectionChangedAction Action { get; }
        public IList NewItems { get; }
        public int NewStartingIndex { get; }
        public IList OldItems { get; }
        public int OldStartingIndex { get; }
    }
}

namespace System.Collections.Concurrent {
    using System.Collections.Generic;

    public class ConcurrentDictionary<TKey, TValue> : IDictionary<TKey, TValue>, IReadOnlyDictionary<TKey, TValue> {
        public ConcurrentDictionary();
        public TValue this[TKey key] { get; set; }
        public int Count { get; }
        public bool IsEmpty { get; }
        public ICollection<TKey> Keys { get; }
        public ICollection<TValue> Values { get; }
        public TValue AddOrUpdate(TKey key, TValue addValue, Func<TKey, TValue, TValue> updateValueFactory);
        public void Clear();
        public bool ContainsKey(TKey key);
        public IEnumerator<KeyValuePair<TKey, TValue>> GetEnumerator();
        public TValue GetOrAdd(TKey key, TValue value);
        public TValue GetOrAdd(TKey key, Func<TKey, TValue> valueFactory);
        public bool TryAdd(TKey key, TValue value);
        public bool TryGetValue(TKey key, out TValue value);
        public bool TryRemove(TKey key, out TValue value);
    }
    public class ConcurrentQueue<T> : IReadOnlyCollection<T> {
        public ConcurrentQueue();
        public int Count { get; }
        public bool IsEmpty { get; }
        public void Enqueue(T item);
        public IEnumerator<T> GetEnumerator();
        public bool TryDequeue(out T result);
        public bool TryPeek(out T result);
    }
}
