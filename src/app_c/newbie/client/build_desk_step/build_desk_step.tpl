<div w-class="counter">
    <span w-class="label">解锁桌子进度</span>
    <span w-class="{{it.anim ? 'count font' : 'count'}}">{{it2.count}}</span>
</div>
